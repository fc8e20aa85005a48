// The program around the game: a window (or none), and the frame.
#pragma once

#include <string>

#include "engine/base/files.h"
#include "engine/base/types.h"

namespace App {

struct Options {
    std::string title = "Mornvale", icon = "window_icon";  // a picture of a bundle that is open
    int width = 1280, height = 720;
    bool headless = false;  // draws without a screen, for tests and pictures
    bool drawing = true;    // false: everything but pictures, much faster
};

bool Open(const Options& options);  // false, with a line in the log, when nothing can be drawn
void Close();                       // tells everybody, destroys all, saves the preferences
bool Frame(bool seen = true);       // false once the program shall end; not seen: much faster
void Quit();                        // after this frame

// What happens in a frame between the window's events and drawing. Tests of rules call it alone.
void RunFrame();

void Pause(bool paused);                   // it goes to the background, or comes back
void Resize(int width, int height);        // also turns the screen
bool SavePicture(const Files::Path& png);  // of what is to be seen now

}  // namespace App
