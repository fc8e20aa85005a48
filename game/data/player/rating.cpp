#include "game/data/player/rating.h"

#include <algorithm>

#include "game/data/player/device.h"
#include "game/data/player/saved_fields.h"
#include "game/data/tools/packed_xml.h"
#include "game/data/tools/table.h"

namespace GameCoreData {

namespace {

constexpr const char* kFile = "rating.xml";

t_resratingitem ReadSlot(Element slot) {
    return {XMLReadInt(slot, "ID"),          XMLReadString(slot, "name"),   XMLReadInt(slot, "Experience"),
            XMLReadInt(slot, "Collections"), XMLReadInt(slot, "Locations"), XMLReadInt(slot, "Reputation")};
}

}  // namespace

void LoadXmlRatingData() {
    lstRatingData.emplace();
    pugi::xml_document file;
    const auto read = [&](std::string_view text) { return ParseXml(text, file); };
    if (Files::Read(DirectorySaveGet() / kFile, read)) {
        for (const Element slot : file.child("Data").children("Slot")) {
            lstRatingData->push_back(ReadSlot(slot));
        }
    } else {
        Table("Rating/rating_data").Each("Slot", [](Element slot) {
            lstRatingData->push_back(ReadSlot(slot));
        });
    }
    RatingSort();
}

std::vector<t_resratingitem>& RatingGetList() {
    if (!lstRatingData) LoadXmlRatingData();
    return *lstRatingData;
}

void RatingSort() { std::ranges::stable_sort(RatingGetList(), std::greater(), &t_resratingitem::experience); }

void RatingGetListSet(std::vector<t_resratingitem> list) {
    lstRatingData = std::move(list);
    RatingSort();
    pugi::xml_document document;
    pugi::xml_node data = document.append_child("Data");
    for (t_resratingitem& item : *lstRatingData) {
        const Row row = Row::Writing(data.append_child("Slot"));
        row("ID", item.ID);
        row("name", item.name);
        row("Experience", item.experience);
        row("Collections", item.collections);
        row("Locations", item.locations);
        row("Reputation", item.reputation);
    }
    (void)Files::Write(DirectorySaveGet() / kFile, XmlText(document));
}

}  // namespace GameCoreData
