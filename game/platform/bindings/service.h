// The platform library as a whole: its start and end, and what it knows and does beside store, offers and
// hub. Without the library all this does nothing.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "game/platform/bindings/answers.h"

namespace zevro {

void Initialize(std::string_view clientId, const std::vector<std::string>& directives = {});  // "KEY=value"
void Shutdown();
void Suspend();  // the game goes to the background
void Resume();

struct TContextDetails {
    std::string ClientID, UniqueDeviceID, PlatformString;
    std::string LocaleID;  // "en_US"
    bool IsTestMode = false;
};
TContextDetails GetContextDetails();

void LogMessage(std::string_view message);  // a line in the library's own log

// ---- What goes out of the game. The answer says whether it worked.
bool TellAFriend();
void SignUp();
void TellAFriendAsync(WhenAnswered<bool> done);
void SignUpAsync(WhenAnswered<bool> done);
void LaunchURLAsync(std::string_view url, WhenAnswered<bool> done, std::string_view preferredAppId = {},
                    std::string_view preferredAppName = {});  // web addresses alone
inline Awaited<bool> TellAFriendAsync() {
    return Awaited<bool>([](auto done) { TellAFriendAsync(done); });
}
inline Awaited<bool> SignUpAsync() {
    return Awaited<bool>([](auto done) { SignUpAsync(done); });
}
inline Awaited<bool> LaunchURLAsync(std::string_view url, std::string_view preferredAppId = {},
                                    std::string_view preferredAppName = {}) {
    return Awaited<bool>([&](auto done) { LaunchURLAsync(url, done, preferredAppId, preferredAppName); });
}

// A box of the system. The answer is the button that was pressed, from 0.
void ShowMessage(std::string_view title, std::string_view message, const std::vector<std::string>& buttons,
                 WhenAnswered<int> done);
inline Awaited<int> ShowMessageAsync(std::string_view title, std::string_view message,
                                     const std::vector<std::string>& buttons) {
    return Awaited<int>([&](auto done) { ShowMessage(title, message, buttons, done); });
}

// ---- What is set from outside
std::string GetDynamicString(std::string_view name, std::string_view defaultValue);
// Draws one of the groups by their weights, from 1. 0: none.
uint32_t GetDistributionGroup(const std::vector<uint32_t>& _groupDimensions);

inline constexpr int64_t TIME_INVALID = 0, TIME_UNKNOWN = -1;
int64_t GetNetworkTime();

}  // namespace zevro
