// Plays the puzzles like somebody who sees the screen, remembers everything and uses fingers.
#pragma once

#include <gtest/gtest.h>

#include <fstream>
#include <pugixml.hpp>

#include "engine/base/random.h"
#include "engine/base/screen.h"
#include "engine/ui/elements.h"
#include "game/data/tasks.h"
#include "game/data/triggers.h"
#include "game/map/levels/level.h"
#include "game/ui/rect_content.h"
#include "tests/driver/driver.h"
#include "tests/engine/samples.h"

struct PuzzlePlayer {
    Driver& game;
    std::string hud, scene, field;  // of the puzzle
    int id;                         // of its wins

    Ref<Level> Puzzle() const { return Object::Find(hud).Get<Level>(); }
    uint32_t Wins() const { return GameCoreData::GameQuantumSuccessCounterGet(id); }
    Object Board() const { return Object::Find(field + "/root/items"); }
    Object Form() const { return Board().Child(Screen::IsPortrait() ? "V" : "H"); }

    void Begin() const {
        Puzzle()->Launch(scene);
        ASSERT_TRUE(game.WaitUntil([this] { return Puzzle()->HOIsStarted(); }));
        game.Play(1.5);
        unit = {};
        for (int i = 1; Board().Child("item" + std::to_string(i));
             i++) {  // a new bed reaches 100 in both directions
            const Vec2 at = Board().Child("item" + std::to_string(i)).Position();
            unit = {std::max(unit.x, std::abs(at.x) / 100), std::max(unit.y, std::abs(at.y) / 100)};
        }
    }
    void TapOn(Object object) const { game.Tap(Driver::PlaceOf(object)); }

    // Makes one move towards the win.
    void Move() const {
        if (hud == "MGFishing_HUD") Fish();
        if (hud == "MGMatchPairs_HUD") TurnPair();
        if (hud == "MGUntie_HUD") DragBean();
        if (hud == "MGTie_HUD") TieThread();
    }

    void Fish() const {
        for (const Object& cell : Form().Child("LAYER23").Children()) {
            const bool fish = RectLib::GetIcon(cell.Child("LAYER2")).Name().find("fish") != std::string::npos;
            if (!fish || Form().Child("LAYER1").Child(cell.Name()).Child("LAYER1").Size().x < 190) continue;
            TapOn(cell);
            return game.Play(0.4);
        }
        game.Play(0.2);
    }

    void TurnPair() const {
        const Picture wish = RectLib::GetIcon(Form().Child("switch_board/item1"));
        for (const Object& card : Form().Children()) {
            if (!card.Child("close") || RectLib::GetIcon(card.Child("open/item")) != wish) continue;
            if (card.Child("close").Size().x < 199) continue;
            TapOn(card);
            game.Play(0.3);
        }
        game.Play(1);
    }

    // Follows the solution in the table.
    void DragBean() const {
        pugi::xml_document table;
        table.load_file("content/minigames_full/texts/untie_data.xml");
        const auto beans = [this] {
            int count = 0;
            while (Board().Child("item" + std::to_string(count + 1))) count++;
            return count;
        };
        const auto pair = [](const char* text) {
            Vec2 at;
            std::sscanf(text, "%f %f", &at.x, &at.y);
            return at;
        };
        for (const pugi::xml_node bed : table.document_element().children("Layout")) {
            const auto points = bed.children("Point");
            if (std::distance(points.begin(), points.end()) != beans()) continue;
            int number = 0;
            for (const pugi::xml_node point : points) {
                const Object bean = Board().Child("item" + std::to_string(++number));
                if (!point.attribute("solved")) continue;
                const Vec2 to = pair(point.attribute("solved").value()) * unit;
                const Vec2 place = Screen::IsPortrait() ? Vec2{to.y, to.x} : to;
                if ((bean.Position() - place).Length() < 12) continue;
                game.Drag(Driver::PlaceOf(bean), Screen::ToPixels(Board().ToCanvas(place)), 0.3);
            }
        }
        game.Play(0.5);
    }
    static inline Vec2 unit;  // of a bed

    // Follows the solution in the template; the first levels have no pegs.
    void TieThread() const {
        for (const auto& [from, to] : {std::pair(2, 4), {1, 4}, {3, 4}, {5, 6}}) {
            const auto place = [this](int spool) { return Driver::PlaceOf(Board().ChildAt(spool + 1)); };
            const std::string left = RectLib::GetText(Board().ChildAt(from + 1).Child("counter"));
            if (left == "0") continue;
            game.Drag(place(from), place(to), 0.4);
            return game.Play(0.2);
        }
        game.Play(0.2);
    }
};
