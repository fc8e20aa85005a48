#include <gtest/gtest.h>

#include "engine/draw/draw_list.h"
#include "engine/scene/world.h"

TEST(Draw, BranchesLiftWithinTheirPlaceOnTheCanvas) {
    struct {
        const char* tree;                      // paths, some with an order
        const char* back_to_front;
    } const cases[] = {
        {"C/a C/a/x C/a/y C/b", "a x y b"},
        {"C/a C/a/x:3 C/a/x/p C/a/y C/b", "a y x p b"},
        {"C/a C/a/x:3 C/a/y:2 C/a/z:3 C/b", "a y x z b"},
        {"C/a C/a/x:4 C/a/x/p:2 C/a/x/q C/b", "a x p q b"},                    // nothing sinks within a lifted branch
        {"C/a C/a/x:21 C/a/x/p:3 C/a/x/q C/a/y:20 C/b C/b/z", "a b z y x q p"},
        {"C/a:4 C/a/x:2 C/a/y:5 C/a/z C/b:2", "a x z y b"},
    };
    for (const auto& [tree, back_to_front] : cases) {
        for (const std::string_view entry : Text::Words(tree)) {
            const auto parts = Text::Split(entry, ':');
            const size_t cut = parts[0].rfind('/');
            const Object canvas = World::Roots().empty() ? Object::Create("C") : World::Roots()[0]->Handle();
            const Object parent = cut == 1 ? canvas : canvas.Child(parts[0].substr(2, cut - 2));
            const Object object = Object::Create(parts[0].substr(cut + 1), parent);
            object.SetSolid(true);
            if (parts.size() > 1) object.SetOrder(*Text::Int(parts[1]));
        }
        DrawList list;
        list.Build();
        std::string names;
        for (const Shown& shown : list.BackToFront()) names += (names.empty() ? "" : " ") + shown.object.Name();
        EXPECT_EQ(names, back_to_front) << tree;
        World::Roots()[0]->Handle().DestroyNow();
    }
}
