// A picture of some bundle: a part of an atlas page, with its size in units and, if it is a frame, cut
// margins. `Picture` is a handle; it turns empty when its bundle closes. An empty picture draws nothing.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/types.h"
#include "engine/scene/component_type.h"

class Picture {
public:
    Picture() = default;
    // By its last path component, in any open bundle. "wood.T" is a piece of the frame "wood": T, B, L, R, C,
    // TL, TR, BL, BR. What nobody has is empty; the answer is remembered until another bundle opens. "white"
    // and "transparent" are always there.
    static Picture Find(std::string_view name);

    // Pictures that code makes, one pixel a unit. They live as long as the program unless released.
    static Picture FromBytes(std::string_view bytes, std::string_view name);  // of a PNG or JPEG file
    // An empty page that code fills bit by bit (letters, for one): premultiplied pixels, four bytes r g b a
    // each.
    static Picture Page(int width, int height, std::string_view name);
    void Put(int x, int y, int width, int height, const void* pixels);
    void Release();

    // Frees memory that a page of some bundle takes: of the one longest not seen, if that is so many seconds.
    // It comes back when it is drawn. False: there is none.
    static bool ReleaseUnseen(double seconds);

    explicit operator bool() const;
    friend bool operator==(Picture, Picture) = default;

    const std::string& Name() const;
    Vec2 Size() const;    // in units
    bool IsRead() const;  // it can be drawn at once; if not, reading begins

private:
    friend struct Art;
    uint32_t index_ = 0, generation_ = 0;
};

template <>
struct Authored<Picture> {
    static std::string Kind() { return "picture"; }
    static bool Read(std::string_view text, const FindReference&, Picture& value) {
        value = Picture::Find(text);
        return true;
    }
};
