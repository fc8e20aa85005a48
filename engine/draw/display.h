// What the game is seen on: a window with a graphics card behind it or, without a screen, a picture of the
// same size. The frame alone uses this.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/base/files.h"

class Object;
class Painter;

namespace Display {

// False, with a line in the log, when nothing can be drawn. Its size is the screen's from now on.
bool Open(const std::string& title, int width, int height, bool headless);
void Close();
void SetIcon(std::string_view picture);  // of the window, where there is one
void Resize(int width, int height);

// Everything visible as it stands now, and before it what `in_front` paints.
using Painting = std::function<void(Painter&)>;
void Draw(const Painting& in_front = {});
void Skip();                 // a frame that nobody sees: what it shows lives on all the same
size_t PictureMemory();      // bytes that the pictures of bundles take on the graphics card
bool IsWatched();            // somebody sees the frames: what he shall see at once is read before it is shown
bool IsWhole();              // the last frame lacked no picture that was still to be read
bool IsRead(Object branch);  // all that it would show is there; if not, reading begins
bool Save(const Files::Path& png, const Painting& in_front = {});  // what Draw would show

}  // namespace Display
