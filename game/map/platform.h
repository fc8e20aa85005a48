// What the map and its windows need from the platform's glue, which defines these functions.
#pragma once

#include <string_view>
#include <vector>

#include "game/data/player/rating.h"

namespace Glue {

bool ForceShowPopup(std::string_view popupName);  // the platform's own popup; false: it will not appear
void SyncIngameData();                            // merges the progress with its copy in the cloud now
void ReportIngameProgress();                      // tells the social hub how far the player is
bool ConflictedSaveDataResolve();                 // decides which of two devices goes on; false: no conflict
void MakeHelpRequest(int item_id);                // the player asks friends for an item
bool CanShare();                                  // the player is logged in to a social network
void FacebookPost(std::string_view post);         // JSON; who isn't logged in does that first
bool TellAFriend();  // opens a message to a friend; false: the device can't send one

bool IsConnected();                                         // the social hub can be reached
std::vector<GameCoreData::t_resratingitem> OtherPlayers();  // whom the hub knows

// Screens of the platform. Without a connection the player is told that there is none.
void OpenHub(std::string_view tab);  // "profile", "feed_friends", "neighbors", "chat", "invite"
void OpenMoreGames();

}  // namespace Glue
