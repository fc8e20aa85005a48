#include "engine/draw/particle_effect.h"

#include <map>

#include "engine/base/log.h"

namespace {

using Facts = ParticleEffect::Facts;
using Range = Facts::Range;

constexpr std::pair<std::string_view, std::string_view> kNamed[] = {
    {"glitter", "picture=glint light count=7 life=0.5..1.1 size=30..75 grow=0>1>0 turn=-15..15 spin=-30..30 "
                "color=#fff6d8>#ffe9a8"},
    {"star_dust", "picture=glint light life=0.5..1.1 size=30..64 grow=1>0.7>0 speed=4..22 pull=0,-24 turn=0..90 "
                  "spin=-60..60 color=#ffffff>#ffe08a>#ffa640"},
    {"fireflies", "picture=light light count=7 life=4..8 size=26..60 grow=0>1>1>0 speed=10..45 sway=50 twinkle=0.6 "
                  "color=#e6ff8c>#c8f060"},
    {"smoke", "picture=puff count=6 life=2.2..3.6 size=90..130 grow=0.4>1>1.7 speed=60..95 direction=80..100 sway=14 "
              "turn=0..360 spin=-25..25 area=0 color=#a9a4bc00>#a9a4bc90>#c9c6d800"},
    {"sparks", "picture=light light along count=34 life=0.4..0.9 size=14..26 grow=1>0.8>0.2 speed=220..460 "
               "direction=55..125 pull=0,-620 area=0 color=#ffffff>#ffd867>#ff7a2000"},
    {"burst", "picture=glint light burst=26 life=0.6..1.2 size=40..90 grow=0.6>1>0 speed=200..620 drag=3 pull=0,-160 "
              "turn=0..90 spin=-120..120 area=0 color=#ffffff>#ffe08a>#ffa64000"},
    {"trail", "picture=glint light stays count=60 life=0.4..0.9 size=40..96 grow=1>0 speed=6..40 pull=0,-60 "
              "turn=0..90 spin=-90..90 area=0.3 color=#ffffff>#ffe08a>#ffa640"},
};

bool ReadNumber(std::string_view text, float& value) { return Authored<float>::Read(text, {}, value); }

bool ReadRange(std::string_view text, Range& range) {
    const size_t dots = text.find("..");
    if (!ReadNumber(text.substr(0, dots), range.from)) return false;
    range.to = range.from;
    return dots == text.npos || ReadNumber(text.substr(dots + 2), range.to);
}

template <class Item>
bool ReadStops(std::string_view text, std::vector<Item>& stops) {
    stops.clear();
    for (const std::string_view stop : Text::Split(text, '>')) {
        if (!Authored<Item>::Read(stop, {}, stops.emplace_back())) return false;
    }
    return true;
}

bool ReadWord(std::string_view word, Facts& facts) {
    const size_t sign = word.find('=');
    const std::string_view name = word.substr(0, sign);
    if (sign == word.npos) {
        for (const auto& [known, flag] : {std::pair{"light", &Facts::light}, {"along", &Facts::along}, {"stays", &Facts::stays}}) {
            if (name == known) return facts.*flag = true;
        }
        return false;
    }
    const std::string_view value = word.substr(sign + 1);
    for (const auto& [known, range] : {std::pair{"life", &Facts::life}, {"size", &Facts::size}, {"speed", &Facts::speed},
                                       {"direction", &Facts::direction}, {"turn", &Facts::turn}, {"spin", &Facts::spin}}) {
        if (name == known) return ReadRange(value, facts.*range);
    }
    for (const auto& [known, number] : {std::pair{"count", &Facts::count}, {"area", &Facts::area}, {"drag", &Facts::drag},
                                        {"sway", &Facts::sway}, {"twinkle", &Facts::twinkle}}) {
        if (name == known) return ReadNumber(value, facts.*number);
    }
    if (name == "picture") facts.picture = value;
    else if (name == "burst") return Authored<int>::Read(value, {}, facts.burst);
    else if (name == "grow") return ReadStops(value, facts.grow);
    else if (name == "color") return ReadStops(value, facts.colors);
    else if (name == "pull") {
        const auto parts = Text::Split(value, ',');
        return parts.size() == 2 && ReadNumber(parts[0], facts.pull.x) && ReadNumber(parts[1], facts.pull.y);
    } else return false;
    return true;
}

bool ReadAll(std::string_view text, Facts& facts) {
    for (const std::string_view word : Text::Words(text)) {
        const auto named = std::find_if(std::begin(kNamed), std::end(kNamed), [&](auto& n) { return n.first == word; });
        if (named != std::end(kNamed) ? !ReadAll(named->second, facts) : !ReadWord(word, facts)) return false;
    }
    // Endless or countless ones would stop the game.
    facts.life = {std::clamp(facts.life.from, 0.01f, 60.0f), std::clamp(facts.life.to, 0.01f, 60.0f)};
    facts.count = std::clamp(facts.count, 0.0f, 1000.0f);
    facts.burst = std::clamp(facts.burst, 0, 1000);
    return true;
}

}  // namespace

bool ParticleEffect::Read(std::string_view text, ParticleEffect& effect) {
    static auto& known = *new std::map<std::string, ParticleEffect, std::less<>>;
    const auto found = known.find(text);
    if (found != known.end()) {
        effect = found->second;
        return true;
    }
    const auto facts = std::make_shared<Facts>();
    if (!ReadAll(text, *facts)) {
        Log::Warning("no particle effect: \"", text, "\"");
        return false;
    }
    effect.facts_ = facts;
    known.emplace(text, effect);
    return true;
}
