// What helps in a search: each booster has a button, a stock, and a time for which it works.
#pragma once

#include <array>
#include <vector>

#include "game/flow/media/sounds.h"
#include "game/hidden_object/ho_feature.h"

class HOBoosters : public HOFeature {
public:
    enum Kind { Magnifier, Chronometer, Tolv, Thermometer, DimTorch, BrightLantern, Cryptex, kKinds };
    static constexpr std::array<int, kKinds> kItems = {3000, 3001, 3004, 3003, 3005, 3006, 3007};

    explicit HOBoosters(HOManager& ho);

    void Start();  // the room is there
    void Step();   // every frame
    void UpdateHintData();
    void ResetNoActionTime();  // the player does something
    void Press(Kind kind);
    void ExecuteShopHint(int item_id) { bought_ = item_id; }  // it was bought to be used
    void HintHide(Object item);
    void StopMagnifier() { left_[Magnifier] = 0; }
    bool TeachBlade();  // the first time that it could help; false: it was taught
    void Won();         // who wins with a thermometer knows how it works
    void Spend(Kind kind, bool in_tutorial = false);
    bool IsActive(Kind kind) const { return left_[kind] > 0; }
    bool IsSlashing() const { return slashing_; }  // the clock waits for the blade
    bool IsOffered(Kind kind) const;               // its button is there
    bool CanBePressed(Kind kind) const;
    bool IsThermometerNew() const;
    Object TargetThing();  // what magnifier and thermometer are after; empty: nothing is left

    // In searches whose names are a riddle, the cryptex has the chronometer's button.
    bool IsCryptexAvailable() const;
    Kind ChronoSlot() const { return IsCryptexAvailable() ? Cryptex : Chronometer; }
    Kind TorchSlot() const { return IsCryptexAvailable() ? Chronometer : DimTorch; }

private:
    std::vector<int> OpenEntries() const;
    void DrawTarget();
    bool UseMagnifier();
    void UseCryptex();
    void ShowSlot(std::string_view button, std::string_view picture, Kind kind, bool present);
    void StepThermometer();
    Routine Slash(std::vector<Object> things);

    std::array<float, kKinds> left_{};  // seconds for which they still work
    float idle_for_ = 0;
    int bought_ = 0;
    int last_target_ = -1;  // in the list
    bool slashing_ = false;
    bool blade_lesson_ = false;             // the button is being shown
    std::array<bool, kKinds + 2> shown_{};  // by the buttons: time is short, nobody acts, what can be used
    bool used_thermometer_ = false;
    std::array<AudioListSource, kKinds> sounds_;
    AudioListSource audio_torch_off_, audio_swing_;
};
