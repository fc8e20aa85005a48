// Draws the panel and tells what was tapped. All measures are units of the panel, from its middle, y up; a page is
// written once, with up to three places for a thing: lying, upright, and upright on a phone.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "platformlib/hub/letters.h"
#include "platformlib/hub/words.h"

struct Spot {
    float x = 0, y = 0;
};
struct Extent {
    float w = 0, h = 0;
};
inline Spot operator+(Spot a, Spot b) { return {a.x + b.x, a.y + b.y}; }

class Easel {
public:
    enum class Form { Wide, Tall, Phone };

    // `folder` has the pictures, words and fonts.
    Easel(const zevro_GraphicsDevice& device, const std::filesystem::path& folder);
    ~Easel();
    bool IsReady() const { return !pictures_.empty(); }
    bool Has(const std::string& picture) const { return pictures_.contains(picture); }
    Words words;

    void Begin();
    void End();
    Form GetForm() const { return form_; }
    float Longer() const { return longer_; }  // how much higher than its form the panel may be
    template <class Value>
    const Value& Pick(const Value& wide, const Value& tall, const Value& phone) const {
        return form_ == Form::Wide ? wide : form_ == Form::Tall ? tall : phone;
    }

    // ---- Drawing, relative to the innermost group
    struct Group {
        Group(Easel& easel, Spot at, float scale = 1);
        ~Group();
        Easel& easel;
        const Spot before;
        const float scale_before;
    };
    void Clip(Spot middle, Extent size);  // until Unclip, nothing is drawn or tapped outside
    void Unclip() { clips_ = false; }

    static constexpr uint32_t kPlain = 0xffffffff;
    // Without a size: its own. Pictures with margins keep them, at `corners` of their size.
    void Picture(const std::string& name, Spot at, Extent size = {}, uint32_t tint = kPlain,
                 float corners = 1);
    void Shade(uint32_t color);  // all of the screen
    // An image of its own, for who keeps the whole image.
    bool DrawWhole(const std::string& name, zevro_TRect place, uint32_t tint);

    struct Style {
        Letters::Hand hand = Letters::Hand::Bold;
        float height = 44;
        uint32_t color = 0xff36221a;
        int align = -1;   // and where `at` is: -1 at the left end, 0 in the middle, 1 at the right end
        float least = 0;  // 0: 60 % of the height
        uint32_t shadow = 0;
        Letters::Fit fit = Letters::Fit::Lines;
    };
    void Text(const std::string& text, Spot at, Extent box, const Style& style);
    Extent Measure(const std::string& text, Extent box, const Style& style);
    bool CanWrite(const std::string& text) const;  // at least one sign of it

    // ---- Input. A tap counts when the finger went down and up inside.
    void Press(int x, int y);
    void Move(int x, int y);
    void Release(int x, int y);
    bool IsHeld(Spot at, Extent size) const;
    bool Tapped(Spot at, Extent size);
    void SetDeaf(bool deaf) { deaf_ = deaf; }  // what is drawn now lies below something else
    void Point(int x, int y) { touch_.x = x, touch_.y = y; }
    void Wheel(int y) { coming_ -= static_cast<float>(y); }
    float DraggedIn(Spot at, Extent size) const;  // this frame, in units; 0 when the finger is elsewhere

private:
    struct Picture_ {
        int page = 0, x = 0, y = 0, w = 0, h = 0;
        float units_w = 0, units_h = 0, left = 0, top = 0, right = 0, bottom = 0;
    };
    void Quad(zevro_Image image, float sx, float sy, float sw, float sh, float x, float y, float w, float h,
              uint32_t tint) const;
    zevro_Image PageOf(int page);
    Spot ToPixels(Spot at) const;
    const Letters::Written& Write(const std::string& text, Extent box, const Style& style);
    bool IsInside(int x, int y, Spot at, Extent size) const;

    const zevro_GraphicsDevice& device_;
    const std::filesystem::path folder_;
    std::map<std::string, Picture_> pictures_;
    std::vector<std::string> page_names_;
    std::map<int, zevro_Image> pages_;
    std::pair<std::string, zevro_Image> whole_{"", nullptr};
    Letters letters_;

    Form form_ = Form::Wide;
    float unit_ = 1, longer_ = 0;  // pixels
    Spot middle_, origin_;
    float scale_ = 1;
    bool clips_ = false;
    float clip_[4] = {};  // left, top, right, bottom in pixels

    struct Touch {
        int x = 0, y = 0, last_y = 0;
        bool down = false, tapped = false;
        int up_x = 0, up_y = 0;
    } touch_;
    bool deaf_ = false, scrolls_ = false;
    float dragged_ = 0, coming_ = 0;
};
