#include "game/windows/journal/journal_page.h"

#include "engine/base/lookup.h"
#include "game/map/goods/rewards.h"
#include "game/map/launcher.h"
#include "game/map/map_zoom.h"
#include "game/ui/rect_content.h"
#include "game/windows/journal/wnd_journal.h"

using namespace GameCoreData;

namespace {

// The lower edge of a text, in its parent's units.
float Below(Object text) { return text.Position().y - RectLib::GetTextHeight(text) * text.Scale().y; }

const auto page = Describe<JournalPage>("JournalPage")
                      .Field("page_id", &JournalPage::page_id)
                      .Operation("BtnReward", &JournalPage::BtnReward);
const auto stage = Describe<JournalStage>("JournalStage")
                       .Field("goPrevious", &JournalStage::goPrevious)
                       .Field("goCharOpenText", &JournalStage::goCharOpenText)
                       .Field("record_id", &JournalStage::record_id);

}  // namespace

// ---- The chapter

void JournalPage::Awake() { UpdateWidgets(); }

void JournalPage::UpdateWidgets() {
    const t_resjournaldata_page* chapter = JournalDataFetch(page_id);
    const bool is_open = !chapter || chapter->IsOpen();
    object.Child("content/chapter_open").SetActive(is_open);
    object.Child("content/chapter_locked").SetActive(!is_open);
    object.Child("content/chapter_open/stages/reward").SetActive(!JournalPageItemIsTaken(page_id));
}

float JournalPage::GetHeight() const {
    constexpr float kMargin = 200;
    const Object open = object.Child("content/chapter_open"), reward = open.Child("stages/reward");
    if (!open.IsActive()) return 0;  // a closed chapter fits any screen
    const Ref<JournalStage> last = reward.Get<JournalStage>();
    return last ? kMargin - (reward.IsActive() ? last->GetNextY() : last->GetCurrentY()) : 0;
}

void JournalPage::BtnReward() {
    const t_resjournaldata_page* chapter = JournalDataFetch(page_id);
    if (!chapter) return;
    if (!chapter->IsWhole() || JournalPageItemIsTaken(page_id))
        return Launcher::PrefabWndDirectory(chapter->reward.id);
    JournalPageItemTake(page_id);
    GetMapZoom()->rewards.HODone(0, {{.item_id = chapter->reward.id, .item_cnt = chapter->reward.count}},
                                 "item", "1000");
    if (const Ref<WndJournal> journal = object.Around<WndJournal>()) journal->BtnClose();
}

// ---- A record

bool JournalStage::IsOpen() const {
    const Ref<JournalPage> page = object.Around<JournalPage>();
    const t_resjournaldata_page* chapter = page ? JournalDataFetch(page->page_id) : nullptr;
    const t_resjournaldata_record* record =
        chapter ? Lookup(chapter->record, &t_resjournaldata_record::id, record_id) : nullptr;
    return !record || record->IsOpen(chapter->id);
}

void JournalStage::UpdateWidgets() {
    object.Child("open").SetActive(IsOpen());
    object.Child("locked").SetActive(!IsOpen());
}

float JournalStage::GetCurrentY() const {
    if (const Ref<JournalStage> above = goPrevious.Get<JournalStage>()) return above->GetNextY();
    return goCharOpenText ? Below(goCharOpenText) : object.Position().y;
}

float JournalStage::GetNextY() const {
    const Object open = object.Child("open");
    if (!open) return GetCurrentY() - object.Size().y;  // the reward
    return GetCurrentY() + (open.IsActive() ? Below(open.Child("text")) : -object.Child("locked").Size().y);
}
