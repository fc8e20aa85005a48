// A game small enough to be made for a test: its start-up bundles, each with as little as the start needs.
#pragma once

#include "game/program.h"
#include "tests/engine/samples.h"

class TestContent {
public:
    TestContent();                             // all bundles of the start

    void Pack(const std::string& bundle, const std::map<std::string, std::string>& files = {{"empty", ""}}) const;
    void Damage(const std::string& bundle) const { folder.Write("bundles/" + bundle + ".zip", "no archive at all"); }
    void Remove(const std::string& bundle) const { std::filesystem::remove(folder / ("bundles/" + bundle + ".zip")); }

    Program::Options Options() const;          // to start it, without a picture

    TestFolder folder;
};
