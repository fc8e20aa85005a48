// Pointer events of objects. A press goes to the front-most object under the finger that takes the pointer,
// and from there to the nearest object around it that listens; enter, exit, up and click follow the same way.
// A click is press and release over the same object.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/object.h"

enum class PointerEvent : uint8_t { Enter, Exit, Down, Up, Click };

struct PointerInfo {
    Object object;  // the one that listens
    Vec2 place;     // in pixels
    int finger = 0;
};

namespace Pointer {

using Listener = std::function<void(const PointerInfo&)>;

void Listen(Object object, PointerEvent event, Listener listener);            // after those that are there
void ListenByCall(Object object, PointerEvent event, std::string_view call);  // "BtnTake(2)"
void Forget(Object object, PointerEvent event);                               // all of them
bool Listens(Object object, PointerEvent event);
void Send(Object object, PointerEvent event);  // as if a finger had done it

// For things that begin to move with the finger, such as lists: the object that it had pressed is let go. It
// gets Exit and nothing more, so it is not clicked.
void TakeOver(int finger);

// All objects under a point that take the pointer, front-most first.
std::vector<Object> Under(Vec2 pixels);

void BeginFrame();  // tells the objects what the fingers did

}  // namespace Pointer
