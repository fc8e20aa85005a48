// A minimal game for tests: all bundles that the start needs, almost empty.
#pragma once

#include "game/program.h"
#include "tests/engine/samples.h"

class TestContent {
public:
    TestContent();  // creates the bundles

    using Files = std::map<std::string, std::string>;
    void Pack(const std::string& bundle, const Files& files = {{"empty", ""}}) const;
    void Damage(const std::string& bundle) const;
    void Remove(const std::string& bundle) const { std::filesystem::remove(folder / FileOf(bundle)); }

    Program::Options Options() const;  // options that start this game without drawing

    TestFolder folder;

private:
    static std::string FileOf(const std::string& bundle) { return "bundles/" + bundle + ".zip"; }
};
