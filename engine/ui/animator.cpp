#include "engine/ui/animator.h"

#include <algorithm>
#include <cmath>
#include <memory>

#include "engine/base/time.h"
#include "engine/draw/visual.h"
#include "engine/scene/world.h"
#include "engine/ui/elements.h"

namespace {

const auto described = Describe<Animator>().State(&Animator::clips);

std::vector<Ref<Animator>> animated;           // those with a clip on its way

std::vector<float> Numbers(std::string_view text) {
    if (const auto color = Text::ColorOf(text)) return {color->r, color->g, color->b, color->a};
    std::vector<float> numbers;
    for (const std::string_view word : Text::Words(text)) {
        numbers.push_back(static_cast<float>(Text::Real(word).value_or(0)));
    }
    return numbers;
}

// A smooth curve through all keys: straight between two, rounded where it turns.
float At(const std::vector<std::pair<float, std::vector<float>>>& keys, float time, size_t part) {
    const auto value = [&](size_t i) { return part < keys[i].second.size() ? keys[i].second[part] : 0; };
    const auto slope = [&](size_t i) {         // from key i to the next
        const float length = keys[i + 1].first - keys[i].first;
        return length > 0 ? (value(i + 1) - value(i)) / length : 0;
    };
    const size_t last = keys.size() - 1;
    if (time <= keys.front().first) return value(0);
    if (time >= keys.back().first) return value(last);
    size_t i = 0;
    while (keys[i + 1].first <= time) i++;
    const float length = keys[i + 1].first - keys[i].first, t = (time - keys[i].first) / length;
    const float leaves = (i > 0 ? (slope(i - 1) + slope(i)) / 2 : slope(i)) * length;
    const float arrives = (i + 1 < last ? (slope(i) + slope(i + 1)) / 2 : slope(i)) * length;
    const float t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * value(i) + (t3 - 2 * t2 + t) * leaves + (3 * t2 - 2 * t3) * value(i + 1) +
           (t3 - t2) * arrives;
}

void Set(Object object, std::string_view property, const std::vector<float>& v) {
    if (v.empty()) return;
    const Vec2 pair{v[0], v.size() > 1 ? v[1] : v[0]};
    if (property == "at") return object.SetOffset(pair);
    if (property == "scale") return object.SetScale(pair);
    if (property == "size") return object.SetSize(pair);
    if (property == "turn") return object.SetTurn(v[0]);
    if (property == "alpha") return object.SetAlpha(v[0]);
    if (property == "color") {
        const Ref<Visual> visual = object.Get<Visual>();
        if (visual && v.size() == 4) visual->color = {v[0], v[1], v[2], v[3]};
        return;
    }
    const size_t dot = property.find('.');
    for (Component* component : World::ComponentsOf(object)) {
        if (component->Type().name != property.substr(0, dot)) continue;
        const auto* field = component->Type().FieldNamed(property.substr(dot + 1));
        if (field) field->read(*component, Text::Write(static_cast<double>(v[0]), 7), {});
    }
}

}  // namespace

// A clip on its way. Its calls may start and end clips, this one too, so it is kept until they return.
struct Animator::Playing {
    // A property on its way through its keys.
    struct Track {
        Object target;
        std::string property;
        std::vector<std::pair<float, std::vector<float>>> keys;
    };

    const Clip& clip;
    float time = 0;
    bool ended = false;
    size_t next_call = 0;                      // in the clip's keys, which stand in the order of time
    std::vector<Track> tracks = {};

    float Length() const { return clip.keys.empty() ? 0 : clip.keys.back().time; }

    void Deliver(Object from, float until) {
        while (next_call < clip.keys.size() && clip.keys[next_call].time <= until) {
            const std::string& call = clip.keys[next_call++].call;
            if (!call.empty()) CallOperation(call, from);
        }
    }
    void Apply() const {
        std::vector<float> values;
        for (const Track& track : tracks) {
            values.clear();
            for (size_t part = 0; part < track.keys.front().second.size(); part++) {
                values.push_back(At(track.keys, time, part));
            }
            Set(track.target, track.property, values);
        }
    }
};

void Animator::Play(const Clip& clip) {
    auto playing = std::make_shared<Playing>(Playing{clip});
    for (const ClipKey& key : clip.keys) {
        if (key.property.empty()) continue;
        const Object target = key.target.empty() ? object : object.Child(key.target);
        auto track = std::find_if(playing->tracks.begin(), playing->tracks.end(), [&](const Playing::Track& t) {
            return t.target == target && t.property == key.property;
        });
        if (track == playing->tracks.end()) {
            playing->tracks.push_back({target, key.property, {}});
            track = playing->tracks.end() - 1;
        }
        track->keys.emplace_back(key.time, Numbers(key.value));
    }
    playing->Apply();
    playing_.push_back(playing);
    const Ref<Animator> self = this;
    if (std::find(animated.begin(), animated.end(), self) == animated.end()) animated.push_back(self);
    playing->Deliver(object, 0);
}

template <class Which>
void Animator::End(Which which) {
    const auto before = playing_;
    for (const auto& playing : before) {
        if (playing->ended || !which(playing->clip)) continue;
        playing->ended = true;
        std::erase(playing_, playing);
        if (!playing->clip.loop) playing->Deliver(object, playing->Length());
    }
}

void Animator::Trigger(std::string_view name) {
    const auto clip = std::find_if(clips.begin(), clips.end(), [name](const Clip& c) { return c.name == name; });
    if (clip == clips.end() || !IsRunning()) return;
    End([&](const Clip& other) { return !other.loop || &other == &*clip; });
    Play(*clip);
}

void Animator::SetFlag(std::string_view name, bool value) {
    for (const Clip& clip : clips) {
        if (clip.flag != name || clip.flag.empty()) continue;
        const auto same = [&](const Clip& other) { return &other == &clip; };
        const bool plays = std::any_of(playing_.begin(), playing_.end(), [&](const auto& p) { return same(p->clip); });
        if (!value) End(same);
        if (value && !plays) Play(clip);
    }
}

void Animator::SetNumber(std::string_view name, float value) {
    if (name == "SPEED") speed_ = value;
}

void Animator::Stop() {
    End([](const Clip&) { return true; });
}
void Animator::StopLoops() {
    End([](const Clip& clip) { return clip.loop; });
}

bool Animator::IsPlaying(std::string_view name) const {
    return std::any_of(playing_.begin(), playing_.end(), [name](const auto& p) { return p->clip.name == name; });
}

void Animator::PlayShown() {
    for (const Clip& clip : clips) {
        const bool by_itself = clip.plays_when_shown || (clip.loop && clip.flag.empty() && clip.name.empty());
        if (!by_itself) continue;
        End([&](const Clip& other) { return &other == &clip; });
        Play(clip);
    }
}

void Animator::OnEnable() {
    if (!Elements::IsHidden(object)) PlayShown();        // else when its element is shown
}
void Animator::OnDisable() {
    if (!life_.Ended()) Stop();                // what is destroyed has nothing more to say
}

void Animator::Advance(float passed) {
    const auto before = playing_;
    for (const auto& playing : before) {
        if (playing->ended) continue;
        playing->time += passed * speed_;
        const float length = playing->Length();
        playing->Deliver(object, playing->time);
        if (playing->ended) continue;
        if (playing->clip.loop && length > 0 && playing->time >= length) {
            playing->time = std::fmod(playing->time, length);
            playing->next_call = 0;
        }
        playing->Apply();
        if (!playing->clip.loop && playing->time >= length) {
            playing->ended = true;
            std::erase(playing_, playing);
        }
    }
}

void Animator::StepAll() {
    const auto before = animated;
    for (const Ref<Animator>& animator : before) {
        if (animator && animator->IsRunning()) animator->Advance(Time::Frame());
    }
    std::erase_if(animated, [](const Ref<Animator>& animator) { return !animator || animator->playing_.empty(); });
}
