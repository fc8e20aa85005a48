#include "game/match3/play/lesson_table.h"

#include <algorithm>
#include <pugixml.hpp>
#include <sstream>

#include "game/match3/play/lesson_topics.h"

using namespace Match3;

namespace {

struct Fault {
    std::string what;
};

// Cells are written as column and row: "42 43".
std::string Cells(pugi::xml_node row, const char* name) {
    std::istringstream words(row.attribute(name).value());
    std::string all;
    for (CellName cell; words >> cell;) {
        if (cell.size() != 2 || cell.find_first_not_of("0123456789") != cell.npos)
            throw Fault{"\"" + cell + "\" isn't a cell"};
        all += (all.empty() ? "" : " ") + cell;
    }
    return all;
}
CellName Cell(pugi::xml_node row, const char* name) {
    CellName cell = Cells(row, name);
    if (cell.size() > 2) throw Fault{std::string(name) + " is one cell"};
    return cell;
}

LessonStep ReadStep(pugi::xml_node row) {
    constexpr std::string_view kAsks[] = {"Swap", "Fire", "Burst", "Look", "Read", "Arm", "Aim"};
    const auto ask = std::ranges::find(kAsks, std::string_view(row.name()));
    if (ask == std::end(kAsks)) throw Fault{std::string("there is no step <") + row.name() + ">"};
    LessonStep step;
    step.ask = static_cast<LessonStep::Ask>(ask - kAsks);
    step.at = Cell(row, "at"), step.to = Cell(row, "to"), step.about = Cell(row, "about");
    step.open = Cells(row, "open");
    step.words = row.attribute("words").value();
    step.angle = row.attribute("angle").as_float(step.angle);
    step.distance = row.attribute("distance").as_float(step.distance);
    step.arrow = row.attribute("arrow").as_float(step.arrow);
    step.widget = row.attribute("widget").value();
    step.step = row.attribute("step").as_int();
    step.name = row.attribute("name").value();
    step.earns_find = row.attribute("earns_find").as_bool();
    return step;
}

// Throws if the step lacks something that it can't do without.
void DemandAll(const Lesson& lesson, const LessonStep& step) {
    using enum LessonStep::Ask;
    const bool needs_cells =
        lesson.topic.empty() && step.ask != Read && step.ask != Arm && step.widget.empty();
    const bool has_cells = !step.at.empty() && (step.ask != Swap || !step.to.empty());
    if (needs_cells && !has_cells) throw Fault{"a step needs its cells"};
    if ((step.ask == Arm || step.ask == Aim) && !lesson.booster) throw Fault{"there is no booster to use"};
}

Lesson ReadLesson(pugi::xml_node row) {
    Lesson lesson;
    lesson.topic = row.attribute("topic").value();
    lesson.level = row.attribute("level").as_int();
    lesson.lair = row.attribute("lair").as_bool();
    lesson.hides_moves = row.attribute("hides_moves").as_bool();
    lesson.rocket = Cell(row, "rocket");
    lesson.panel = row.attribute("panel").value();
    lesson.step = row.attribute("step").as_int();
    lesson.name = row.attribute("name").value();
    const std::string_view booster = row.attribute("booster").value();
    if (booster == "pistol") lesson.booster = Tool::Pistol;
    else if (booster == "keg") lesson.booster = Tool::Keg;
    else if (!booster.empty()) throw Fault{"booster is pistol or keg"};
    if (lesson.topic.empty() == (lesson.level == 0)) throw Fault{"a lesson needs either a level or a topic"};
    if (!lesson.topic.empty() && !IsTopic(lesson.topic)) throw Fault{"there is no topic " + lesson.topic};
    if (lesson.booster && lesson.lair) throw Fault{"lairs have other boosters"};
    for (const pugi::xml_node step : row.children()) {
        if (step.type() != pugi::node_element) continue;
        lesson.steps.push_back(ReadStep(step));
        DemandAll(lesson, lesson.steps.back());
    }
    return lesson;
}

// "lesson 6" or "lesson chain"
std::string NameOf(pugi::xml_node row) {
    return std::string("lesson ") + row.attribute("level").value() + row.attribute("topic").value();
}

}  // namespace

std::vector<Lesson> ReadLessons(std::string_view xml, std::string& fault) {
    std::vector<Lesson> lessons;
    pugi::xml_document document;
    const pugi::xml_parse_result read = document.load_buffer(xml.data(), xml.size());
    if (!read) {
        fault = read.description();
        return lessons;
    }
    for (const pugi::xml_node row : document.document_element().children("Lesson")) {
        try {
            lessons.push_back(ReadLesson(row));
        } catch (const Fault& found) {
            fault = NameOf(row) + ": " + found.what;
        }
    }
    return lessons;
}
