#include "tools/pack/jobs.h"

#include <algorithm>
#include <atomic>
#include <thread>

void RunJobs(std::vector<Job> jobs, unsigned cores, bool show) {
    std::stable_sort(jobs.begin(), jobs.end(), [](const Job& a, const Job& b) { return a.cost > b.cost; });
    std::atomic<size_t> next = 0, done = 0;
    const auto work = [&] {
        for (size_t i; (i = next++) < jobs.size();) {
            try {
                jobs[i].work();
            } catch (const std::exception& error) {
                Report::Error(jobs[i].place, Text::Cat(jobs[i].name, ": ", error.what()));
            }
            const size_t count = ++done;
            if (show) Report::Progress(count, jobs.size(), jobs[i].name);
        }
    };
    std::vector<std::jthread> threads(std::min<size_t>(cores, jobs.size()));
    for (auto& thread : threads) thread = std::jthread(work);
}
