// Carries files between the game and the street. The folder may lie on a slow disk or far away, so a worker does
// it, and the game only looks whether he is back.
#pragma once

#include <chrono>
#include <condition_variable>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "platformlib/hub/street.h"

class Postman {
public:
    static inline std::chrono::milliseconds rests{3000};  // between two rounds

    Postman(std::filesystem::path street, std::string device);
    ~Postman();  // makes a last round with what he still has

    // Replaces what he has of this house. `copy`: of the progress, if it goes with it.
    void Carry(const House& house, std::optional<std::string> copy = {});
    void Fetch(const House& house);  // its copy of the progress

    struct News {
        bool reachable = false;
        std::vector<House> houses;
        std::optional<House> fetched;     // whose copy was asked for,
        std::optional<std::string> copy;  // and the copy, if it is whole
    };
    std::optional<News> Back();  // once a round

private:
    struct Bag {
        std::optional<House> house, fetch;
        std::optional<std::string> copy;
    };
    void Work();
    News Round(Bag& bag);

    Street street_;
    std::mutex mutex_;
    std::condition_variable wakes_;
    Bag bag_;
    std::optional<News> news_;
    bool ends_ = false;
    std::thread worker_;
};
