// The street: a folder that the players of a household share. It may lie on one computer, or be carried between
// several by any tool that copies files. Each device writes one file for each player that it plays, and replaces it
// whole; what is true in the street is what all files say together. So two writers never meet, and no file has to
// arrive before another.
//
// Who may write to the folder is a neighbour, trusted no further: what is read is checked and bounded here.
#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

// What everybody may know of a player.
struct Card {
    static constexpr size_t kLongestName = 24;  // characters

    std::string id, name, face;
    int level = 1, collections = 0, places = 0, experience = 0;
    std::vector<std::string> wishes;  // "inventory_1721"
    int64_t seen = 0;                 // when he last played
};

struct Letter {
    static constexpr size_t kLongestWords = 200;  // characters

    // A present, a request, what answers it, and words.
    enum class Kind { Gift, Ask, Give, Chat };
    std::string id, from, to;  // an empty `to`: everybody
    Kind kind = Kind::Chat;
    std::string what;   // an item, or the words
    std::string about;  // the letter that it answers
    int64_t sent = 0;
};
std::vector<std::string> RowOf(const Letter& letter);
std::optional<Letter> LetterOf(const std::vector<std::string>& row, const std::string& from);

// A copy of the progress, which lies beside the file. Everybody can read and write there: `seal` proves that it
// comes from a device of the same player.
struct SavedCopy {
    static constexpr size_t kMostOlder = 50;

    std::string revision;
    std::vector<std::string> older;  // those that it goes on from, the newest first
    uint32_t check = 0, size = 0;
    std::string sum, seal;

    std::string SealWith(const std::string& secret) const;
};

// What one device tells of one player.
struct House {
    std::string device;
    Card card;
    std::vector<std::string> friends;  // whom he would like as a friend; it takes two
    std::vector<Letter> letters;
    SavedCopy copy;
};

class Street {
public:
    static constexpr size_t kHouses = 200, kRows = 1000, kLargestFile = 1 << 18, kLargestCopy = 1 << 25;
    static constexpr int64_t kDay = 86400, kLettersLive = 30 * kDay;

    explicit Street(std::filesystem::path folder, std::string device = {})
        : folder_(std::move(folder)), device_(std::move(device)) {}

    bool Read();  // what has changed since the last time; false: the folder can't be reached
    std::vector<House> Houses() const;

    bool Write(const House& house) const;
    bool WriteCopy(const House& house, const std::string& content) const;
    std::optional<std::string> ReadCopy(const House& house) const;  // whole and undamaged, or nothing

private:
    struct Known {
        std::filesystem::file_time_type changed;
        uintmax_t size = 0;
        House house;
    };
    const std::filesystem::path folder_;
    const std::string device_;            // this one
    std::map<std::string, Known> known_;  // by the file's name
};

bool IsId(const std::string& text);  // 32 hexadecimal digits
uint32_t CheckOf(const std::string& content);
