// The game as a program: its bundles, its folders, its first scene. `main` and the driver both start it here.
#pragma once

#include <string>

#include "engine/app/app.h"

namespace Program {

inline constexpr char kFirstScene[] = "Start";
inline constexpr char kWaitingScene[] = "AlreadyOpen";  // as long as another copy plays with these saves

struct Options {
    App::Options app;
    std::string scene = kFirstScene;
    std::string language = {};           // empty: the system's
    Files::Path bundles = {};            // empty: beside the program
    Files::Path content = {};            // an author's folder, read before the bundles
    Files::Path save_folder = {};        // empty: where the system keeps players' files
    bool notch = false;                  // the margins of a phone that has one
    bool phone = false, tablet = false;  // a screen class to try; neither: what the window looks like
};

// From the command line; false, with a help text, when something in it is unknown.
bool Read(int count, char** arguments, Options& options);

bool Open(const Options& options);  // false, with a line in the log, when it can't start

}  // namespace Program
