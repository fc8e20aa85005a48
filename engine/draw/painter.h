// Turns what visuals want to show into a few large batches for the graphics card. All colours are
// premultiplied on the way; visuals speak of plain ones.
#pragma once

#include <array>
#include <memory>
#include <span>
#include <vector>

#include "engine/draw/picture.h"
#include "engine/scene/visual.h"

class Texture;

struct Vertex {
    Vec2 place;  // on the canvas
    Vec2 at;     // in the picture: from 0 0, its upper left corner, to 1 1
    Color color;
};

class Painter {
public:
    enum class Mix : uint8_t {
        Over,
        Add,         // as light
        Silhouette,  // the colour in the picture's shape
        Glow,        // the colour shining out behind that shape
    };

    static constexpr float kGlowReach = 24;  // beyond a picture of its own size, in units

    // A picture over a rectangle in the frame of `placed`; frames keep their corners. The alpha and the clip
    // of `placed` count.
    void Draw(Picture picture, const Placed& placed, const Rect& box, const Color& color,
              Mix mix = Mix::Over);
    // A rectangle of one colour.
    void Fill(const Placed& placed, const Rect& box, const Color& color, Mix mix = Mix::Over);
    // Any triangles, three vertices each, with the alpha that their colours have. Without a picture they are
    // plain.
    void Triangles(Picture picture, std::span<const Vertex> vertices, const Rect& clip, Mix mix = Mix::Over);

    // Pictures that are still to be read appear in a player's later frames; those of an element that waits for
    // them come first. Who keeps what is drawn wants all of them: he draws again while some are Missing.
    enum class For : uint8_t { Player, Waiting, Keeping, Nobody };

    // Between the two, `seen` of the canvas fills the picture of so many pixels that the graphics card draws
    // to.
    void Begin(const Rect& seen, Vec2 pixels, For whom = For::Player);
    void Draw(const class DrawList& list);
    void End();
    void Drop();                                           // instead of End
    int Missing() const { return missing_; }               // so many pictures were not there
    size_t Batches() const { return used_; }               // so far
    const Affine& ToPixels() const { return to_pixels_; }  // from the canvas; y grows downwards

private:
    struct Corner {  // as the card wants it
        float x, y;  // pixels, from the upper left
        uint32_t color;
        float u, v;
    };
    struct Polygon {  // convex
        std::array<Corner, 8> corners{};
        size_t count = 0;
        Rect Around() const;
        Polygon CutTo(const Rect& clip) const;  // each of its edges adds one corner at most
    };
    struct Batch {
        std::shared_ptr<Texture> page;  // null: plain colours
        std::vector<Polygon> polygons;
        bool blends = false;  // something behind it can be seen
        Rect around;
    };
    using Order = std::pair<size_t, size_t>;  // a batch, and a polygon of it
    static constexpr Order kNowhere{SIZE_MAX, 0};
    struct Cover {  // something opaque
        Rect area;
        Order order;
    };
    Batch& BatchFor(const Rect& around);
    const struct Art* SourceOf(Picture picture, Mix mix, Vec2 shown = {});
    Rect ToPixels(const Rect& canvas) const;
    void Quad(const Affine& to_pixels, const Rect& box, const Rect& part, uint32_t color, const Rect& clip);
    Order Add(const Polygon& whole, const Rect& clip);
    void AddUncovered(const Polygon& polygon, Order order, std::span<const Cover> covers);

    std::vector<Batch> batches_;  // kept with their memory; `used_` of them are this frame's
    size_t used_ = 0;
    std::vector<Cover> covers_;
    std::vector<Corner> triangles_;                   // of the batch that is being sent, three corners each
    const std::shared_ptr<Texture>* page_ = nullptr;  // of what is being added
    Affine to_pixels_;
    For whom_ = For::Player;
    int missing_ = 0;
};
