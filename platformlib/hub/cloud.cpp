#include "platformlib/hub/cloud.h"

#include <algorithm>

History::History(std::vector<Version> versions) : versions_(std::move(versions)) {
    if (versions_.size() > kMost) versions_.resize(kMost);
}

bool History::Has(const std::string& id) const {
    return std::any_of(versions_.begin(), versions_.end(), [&](const Version& one) { return one.id == id; });
}

bool History::IsAt(const std::string& played) const {
    return IsEmpty() ? played.empty() : Newest().played == played;
}

void History::Add(const Version& version) {
    versions_.insert(versions_.begin(), version);
    if (versions_.size() > kMost) versions_.pop_back();
}

void History::GoOnFrom(const History& other) {
    std::vector<Version> all = other.versions_;
    for (const Version& one : versions_) {
        if (!other.Has(one.id)) all.push_back(one);
    }
    *this = History(std::move(all));
}

void History::Recognise(const std::string& played, const History& copy) {
    if (!played.empty() && copy.IsAt(played) && !Has(copy.Newest().id)) GoOnFrom(copy);
}

Verdict Judge(const History& mine, const std::string& played, const std::vector<History>& copies) {
    const bool has_played = !mine.IsAt(played);
    bool is_there = false;
    for (size_t i = 0; i < copies.size(); i++) {
        const History& copy = copies[i];
        if (copy.IsEmpty()) continue;
        is_there |= !mine.IsEmpty() && copy.Has(mine.Newest().id);
        const std::string& newest = copy.Newest().id;
        const bool is_outdated = std::any_of(copies.begin(), copies.end(), [&](const History& other) {
            return !other.IsEmpty() && other.Newest().id != newest && other.Has(newest);
        });
        if (mine.Has(newest) || is_outdated) continue;
        const bool goes_on = mine.IsEmpty() || copy.Has(mine.Newest().id);
        return {goes_on && !has_played ? Verdict::Kind::Take : Verdict::Kind::Conflict, i};
    }
    return {!played.empty() && (has_played || !is_there) ? Verdict::Kind::Send : Verdict::Kind::Nothing, 0};
}
