// For testers, in a search: frames around its things, and the inspection. That one asks for nothing; it leafs
// through all things that a rank of the room may ask for, name by name.
#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/component.h"

class HOManager;

class HODevTools : public Component {
public:
    void Inspect(std::string_view level_name, bool by_outlines);  // instead of a search
    bool IsInspecting() const { return inspects_; }
    void BeginInspection(Object room);
    void EndInspection();
    void Start() const;  // shows the buttons, to testers alone

    void BtnDebugHighlightAll();    // what is asked for
    void BtnDebugHighlightTrash();  // what only lies about; also counts it
    void BtnDebugInspect();         // the next rank
    void BtnDebugInspectX2();       // shows the names as in a search for pairs
    void BtnDbgHOArrowR();
    void BtnDbgHOArrowL();
    void BtnDebugInspectItem(int slot);

private:
    HOManager& Ho() const;
    void ShowButtons() const;
    void ChooseRank(int rank);
    void ShowPage(int from);
    void PaintNames() const;
    void ShowGroup(size_t group, bool shown);

    static constexpr size_t kNone = -1;

    bool inspects_ = false, by_outlines_ = false;
    std::vector<std::vector<int>> groups_;  // of equal names; indices into the search's things
    int from_ = 0;                          // the first group in the list
    size_t shown_ = kNone;                  // the group in the room
    Color ink_;                             // of the list's names
};
