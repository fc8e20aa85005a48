// A game small enough to be made for a test: its start-up bundles, each with as little as the start needs.
#pragma once

#include "game/program.h"
#include "tests/engine/samples.h"

class TestContent {
public:
    TestContent();  // all bundles of the start

    using Files = std::map<std::string, std::string>;
    void Pack(const std::string& bundle, const Files& files = {{"empty", ""}}) const;
    void Damage(const std::string& bundle) const;
    void Remove(const std::string& bundle) const { std::filesystem::remove(folder / FileOf(bundle)); }

    Program::Options Options() const;  // to start it, without a picture

    TestFolder folder;

private:
    static std::string FileOf(const std::string& bundle) { return "bundles/" + bundle + ".zip"; }
};
