#include "tools/pack/atlas.h"

#include <algorithm>
#include <bit>
#include <numeric>
#include <tuple>

namespace {

constexpr int kPage = 2048;
constexpr int kStep = 4;  // pictures begin at multiples of this, with as much padding: two mip levels
constexpr int kColumns = kPage / kStep;
constexpr int kLarge = 600'000;  // pixels; such pictures are shown alone: each can leave the memory

int Steps(int pixels) { return (pixels + kStep - 1) / kStep + 2; }

// A page fills from the top. For each column it remembers how far.
struct Page {
    std::vector<int> filled = std::vector<int>(kColumns);

    // The place where this many columns end highest; of equal ones that which wastes least.
    bool Place(int columns, int rows, int& x, int& y) {
        int best_waste = 0;
        y = kColumns - rows + 1;
        for (int left = 0; left + columns <= kColumns; ++left) {
            const auto from = filled.begin() + left;
            const int top = *std::max_element(from, from + columns);
            if (top > y) continue;
            const int waste = top * columns - std::accumulate(from, from + columns, 0);
            if (top == y && waste >= best_waste) continue;
            std::tie(x, y, best_waste) = std::tuple(left, top, waste);
        }
        if (y > kColumns - rows) return false;
        std::fill_n(filled.begin() + x, columns, y + rows);
        return true;
    }
};

}  // namespace

Layout Arrange(const std::vector<Size>& pictures) {
    Layout layout;
    layout.spots.resize(pictures.size());
    std::vector<size_t> order(pictures.size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(), [&](size_t a, size_t b) {
        return std::pair(pictures[a].height, pictures[a].width) >
               std::pair(pictures[b].height, pictures[b].width);
    });

    std::vector<Page> pages;
    std::vector<size_t> alone;
    for (const size_t i : order) {
        const int columns = Steps(pictures[i].width), rows = Steps(pictures[i].height);
        if (std::max(columns, rows) > kColumns || pictures[i].width * pictures[i].height > kLarge) {
            alone.push_back(i);
            continue;
        }
        int x = 0, y = 0;
        size_t page = 0;
        while (page < pages.size() && !pages[page].Place(columns, rows, x, y)) ++page;
        if (page == pages.size()) pages.emplace_back().Place(columns, rows, x, y);
        layout.spots[i] = {page, (x + 1) * kStep, (y + 1) * kStep};
    }
    for (const Page& page : pages) {
        const int rows = *std::max_element(page.filled.begin(), page.filled.end());
        layout.pages.push_back({kPage, static_cast<int>(std::bit_ceil(static_cast<unsigned>(rows * kStep)))});
    }
    for (const size_t i : alone) {
        layout.spots[i] = {layout.pages.size(), 0, 0};
        layout.pages.push_back(pictures[i]);
    }
    return layout;
}

void Stamp(const Bitmap& picture, Layout::Spot spot, Bitmap& page) {
    const int left = std::max(spot.x - kStep, 0),
              right = std::min(spot.x + picture.width + kStep, page.width);
    const int top = std::max(spot.y - kStep, 0),
              bottom = std::min(spot.y + picture.height + kStep, page.height);
    for (int y = top; y < bottom; ++y) {
        const uint32_t* from = picture.Row(std::clamp(y - spot.y, 0, picture.height - 1));
        uint32_t* to = page.Row(y);
        std::fill(to + left, to + spot.x, from[0]);
        std::copy(from, from + picture.width, to + spot.x);
        std::fill(to + spot.x + picture.width, to + right, from[picture.width - 1]);
    }
}
