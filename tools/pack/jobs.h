// Work that is spread over all cores.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "tools/pack/report.h"

struct Job {
    std::string name;
    Place place;                 // where an error of this job is reported
    double cost = 0;             // the most expensive ones begin
    std::function<void()> work;  // throws std::exception when it fails
};

// Returns when all are done. With `what` the progress is shown.
void RunJobs(std::vector<Job> jobs, unsigned cores, bool show = true);
