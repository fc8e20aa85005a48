#include <gtest/gtest.h>

#include "engine/base/time.h"
#include "engine/scene/world.h"

namespace {

std::vector<std::string> diary;

struct Witness : Component {
    void Note(std::string_view what) { diary.push_back(Text::Cat(object.Name(), " ", what)); }
    void Awake() override { Note("awake"); }
    void Start() override { Note("start"); }
    void Step() override { Note("step"); }
    void Update() override { Note("update"); }
    void OnDestroy() override { Note(object ? "destroyed" : "destroyed blind"); }
};
struct Early : Witness {
    static constexpr int kTurn = 1;
};


}  // namespace

TEST(Scene, Smoke) {
    const Object root = Object::Create("root");
    root.Add<Witness>();
    EXPECT_EQ(diary, std::vector<std::string>{"root awake"});
}
