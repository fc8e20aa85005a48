#include "game/data/daily/battle_pass.h"

#include <algorithm>

#include "engine/base/lookup.h"
#include "game/data/ids/item_ids.h"
#include "game/data/ids/trigger_ids.h"
#include "game/data/items/inventory.h"
#include "game/data/story/triggers.h"
#include "game/data/tools/table.h"

namespace GameCoreData {

void LoadXmlBattlePass() {
    lstBattlePass.emplace();
    Table("BundleXMLShort/BattlePass/battlepass_data").Each("BattlePass", [](Element row) {
        t_xmlbattlepassitem pass = {XMLReadInt(row, "ID"), {}};
        for (const Element part : row.children("Stage")) {
            pass.Stage.push_back({NeedItems(part, "Reward", "item_id")});
        }
        lstBattlePass->push_back(std::move(pass));
    });
}

const std::vector<t_xmlbattlepassitem>& BattlePassGetList() {
    if (!lstBattlePass) LoadXmlBattlePass();
    return *lstBattlePass;
}

void BattlePassAddReward(int ID, int stage_id, std::vector<t_ho_inv_item>& ITEM_OUT) {
    for (const t_xmlbattlepassitem& pass : BattlePassGetList()) {
        if (pass.ID != ID || stage_id < 0 || stage_id >= static_cast<int>(pass.Stage.size())) continue;
        for (const t_invitem& reward : pass.Stage[stage_id].item) {
            if (t_ho_inv_item* entry = Lookup(ITEM_OUT, &t_ho_inv_item::item_id, reward.id)) {
                entry->item_cnt += reward.count;
            } else {
                ITEM_OUT.push_back({reward.id, reward.count});
            }
        }
    }
}

bool HourPieceIsFound(int piece) {
    return InvCheck(kFirstHourPiece + piece, 1) || TriggerGet(TriggerID::kMedallionWasWhole);
}

int BattlePassMarksLeft() {
    int pieces = 0;
    for (int piece = 0; piece < kHourPieces; piece++) pieces += HourPieceIsFound(piece);
    return std::max(pieces * BattlePass904SegmentSize - InvGetCount(ItemID::kHourMarks), 0);
}

int BattlePassReached() { return InvGetCount(ItemID::kHourMarks) / BattlePass904SegmentSize; }

}  // namespace GameCoreData
