// Lines of text as images of their own, made when they are first drawn and kept while they are shown.
#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <tuple>
#include <vector>

#include "platformlib/hub/game.h"

class Letters {
public:
    enum class Hand { Title, Bold };
    // One line is cut at its end, or, while somebody writes there, at its beginning.
    enum class Fit { Lines, Line, EndOfLine };

    Letters(const zevro_GraphicsDevice& device, const std::filesystem::path& fonts);
    ~Letters();

    struct Written {
        zevro_Image image = nullptr;
        int width = 0, height = 0, edge = 0;  // pixels, with an empty edge around the words
    };
    // Words of this height in pixels, broken into lines that are no wider than `width`. What doesn't fit into the
    // box, or only with a word in two parts, becomes smaller, down to `least` pixels. `align`: -1 left, 0 middle,
    // 1 right.
    const Written& Write(const std::string& text, Hand hand, float height, float least, float width,
                         float box_height, int align, const std::string& language, Fit fit);
    bool CanWrite(char32_t c) const;  // a font has it
    void EndFrame();                  // forgets what hasn't been drawn for a while

private:
    struct Fonts;
    struct Line {
        std::u32string text;
        float width = 0;
        bool tears_word = false;
    };
    std::vector<Line> Break(const std::u32string& text, Hand hand, float width) const;
    void Balance(const std::u32string& text, Hand hand, float width, std::vector<Line>& lines) const;
    void Cut(Line& line, Hand hand, float width, Fit fit) const;
    Written Paint(const std::vector<Line>& lines, Hand hand, float height, int align) const;

    const zevro_GraphicsDevice& device_;
    const std::unique_ptr<Fonts> fonts_;
    using Key = std::tuple<std::string, int, int, int, int, int, Fit>;
    struct Kept {
        Written written;
        int frame = 0;
    };
    std::map<Key, Kept> kept_;
    int frame_ = 0;
};
