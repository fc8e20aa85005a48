// What the map and its windows ask of the platform's glue, which defines it.
#pragma once

#include <string_view>

namespace Glue {

bool ForceShowPopup(std::string_view popupName);  // the platform's own; false: it doesn't come
void SyncIngameData();                            // now, with the copy in the cloud
void ReportIngameProgress();                      // tells the social hub how far the player is
bool TellAFriend();                               // by a letter; false: nobody takes it

bool IsConnected();  // other players can be reached

// Screens of the platform. Without a connection there are none: then the player is told so.
void OpenHub(std::string_view tab);  // "profile", "feed_friends", "neighbors", "chat", "invite"
void OpenMoreGames();

}  // namespace Glue
