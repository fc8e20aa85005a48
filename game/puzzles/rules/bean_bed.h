// Beans that are tied to each other. The bed is solved when no tendril crosses another.
#pragma once

#include <pugixml.hpp>
#include <vector>

#include "game/puzzles/rules/lines.h"

namespace Puzzles {

class BeanBed {
public:
    static constexpr int kUnit = 100;           // places are so many times finer than those of the table,
    static constexpr int kReach = 100 * kUnit;  // and go from -kReach to kReach

    struct Bean {
        Place at;
        bool is_peg = false;  // it can't be dragged
    };
    struct Tendril {
        size_t from = 0, to = 0;  // indices of beans
    };
    struct Crossing {
        size_t tendril1, tendril2;
        Place at;
    };

    // Reads a "Layout" of the table. The bed is empty if anything in it makes no sense.
    static BeanBed Read(pugi::xml_node layout);

    const std::vector<Bean>& Beans() const { return beans_; }
    const std::vector<Tendril>& Tendrils() const { return tendrils_; }
    void Drag(size_t bean, Place to);  // as far as the bed reaches

    // Each pair that crosses once. Tendrils of one bean only cross if they lie on each other; all others do as
    // soon as they touch.
    std::vector<Crossing> Crossings() const;

private:
    std::vector<Bean> beans_;
    std::vector<Tendril> tendrils_;
};

}  // namespace Puzzles
