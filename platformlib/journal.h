// What the library is told and what it does, line by line in a file: its log and the game's reports.
#pragma once

#include <cstdint>
#include <filesystem>
#include <fstream>
#include <string>

#include "platformlib/table.h"

class Journal {
public:
    explicit Journal(std::filesystem::path file);
    ~Journal() { EndTicks(); }

    void Add(const Row& row);
    void Tick(const std::string& mode);  // comes every frame; a run of them makes one line
    void EndTicks();

private:
    void Open();

    const std::filesystem::path file_;
    std::ofstream out_;
    std::string ticking_;
    int64_t ticks_ = 0;
};
