// What goes between the players of a street: friendship, presents, help and words. The limits are kept here, by who
// sends and again by who receives.
//
// Things are paid for and credited in the game's progress, and letters lie in the street: two places that can't be
// written at once. So what the progress must know, it keeps: `Memory` is a text of ours inside it. A present that
// cost something leaves once the progress that paid for it is on disk, and what was credited stands beside the
// credit. However often a game is killed, nothing is lost or doubled.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "platformlib/hub/street.h"

int64_t DayOf(int64_t time);  // changes at local midnight

class Memory {
public:
    std::string player;                   // whose progress it is
    std::vector<Letter> leaving;          // paid for, but not yet known to lie in the street
    std::map<std::string, int64_t> read;  // the newest words that were read, by friend; of everybody: ""

    struct Answered {
        std::string letter, from;
        int64_t day = 0;
        bool credited = false;
    };
    std::vector<Answered> answered;
    bool Has(const std::string& letter) const;

    std::string Write() const;
    static Memory Read(const std::string& text);
    void Merge(const Memory& other);  // two progresses have become one
};

class Post {
public:
    static constexpr int kFriendGifts = 3, kAllGifts = 5;  // a day
    static constexpr size_t kShown = 20, kShownWords = 100;

    House mine;     // what I tell the street
    Memory memory;  // what my progress keeps; who changes it calls `Sort`

    // `knows`: the game has such a thing.
    explicit Post(std::function<bool(const std::string& item)> knows) : knows_(std::move(knows)) {}
    void Hear(std::vector<House> houses);  // what the street says now
    void BecomeSomebody(const Card& card);
    void Sort();  // letters, which are asked for in every frame

    // ---- Neighbours and friends
    enum class Bond { None, Asked, AsksMe, Friend };
    Bond BondWith(const std::string& player) const;
    const std::vector<Card>& Neighbours() const { return neighbours_; }  // the newest sign of life first
    std::vector<Card> Friends() const;
    const Card* Find(const std::string& player) const;
    bool IsNameTaken(const std::string& name) const;
    void Befriend(const std::string& player);

    // ---- Letters to me, oldest first, then requests for friendship, which have no id but their sender's
    struct Waiting {
        Letter letter;
        bool is_friendship = false;
    };
    std::vector<Waiting> ForMe() const { return waiting_; }
    void Answer(const Waiting& waiting, bool credited);

    // ---- Letters from me
    int GiftsLeft(const std::string& player) const;
    bool MayAsk(const std::string& player, const std::string& item) const;
    // `paid`: it leaves when the progress is on disk.
    void Send(Letter::Kind kind, const std::string& to, const std::string& what,
              const std::string& about = "", bool paid = false);
    bool ProgressIsStored(const std::string& progress);  // the text on disk; true: something may leave now

    // ---- Words: with a friend, or with everybody
    std::vector<Letter> Chat(const std::string& with) const;
    int Unread(const std::string& with) const;

private:
    std::vector<Waiting> WaitingOf(const std::vector<Letter>& things) const;
    void KnowAgain(const std::vector<Letter>& written);
    std::vector<Letter> Mine(Letter::Kind kind) const;
    void Tidy();

    const std::function<bool(const std::string& item)> knows_;
    std::vector<House> houses_;  // of others, and of my other devices
    std::vector<Card> neighbours_;
    std::vector<Waiting> waiting_;
    std::map<std::string, std::vector<Letter>> chats_;  // by friend; "": with everybody
};
