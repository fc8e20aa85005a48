// The running library: what it knows of the device, its files, and the answers that it still owes.
#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "platformlib/journal.h"
#include "platformlib/offers.h"
#include "platformlib/store.h"

inline std::string Text(const char* text) { return text ? text : ""; }
std::string NewId();  // 32 random hexadecimal digits

class Service {
public:
    // Everything is kept in `folder`; empty: nothing is kept.
    Service(std::string client, std::filesystem::path folder, std::filesystem::path street = {});
    ~Service() { GiveAnswers(); }

    // What a maker's server would say, from "settings.tsv" in the folder: a kind, a name and a value a line,
    // as in "offer appOpen {...}". Read anew each time, so that one can try things out while the game runs.
    std::optional<std::string> Setting(const std::string& kind, const std::string& name) const;

    // Every request is answered once, with the next dispatch. Without a context nobody waits for it.
    template <class Callback, class... Values>
    void Answer(void* context, Callback callback, Values... values) {
        if (context) answers_.push_back([=] { callback(context, values...); });
    }
    void GiveAnswers();

    void SetLocale(const std::string& chosen);  // from now on, and after a restart

    const std::string client;
    const std::filesystem::path folder;
    const std::string device;
    std::string locale;  // the system's, until the player chooses
    std::filesystem::path
        street;  // where the players of this computer meet, unless they choose another folder
    std::function<void()> each_frame;  // of the hub
    std::string payload;               // what the progress keeps for the hub, while the game makes it again
    Journal journal;
    Store store;
    Offers offers;

private:
    std::vector<std::function<void()>> answers_;
};

// The one that runs. Before its start, and after its end, there is one that keeps nothing.
Service& The();
