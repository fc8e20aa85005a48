// What all windows have in common: how they come, whom the back key closes, how they go. A window is a
// template and a class of its own, which fills the widgets and answers the buttons:
//
//     class WndLetter : public Window {
//     public:
//         void WndOpen(int letter_id) { letter_ = letter_id; Open(); }
//         void BtnAnswer();
//     private:
//         void UpdateWidgets() override { text_.Set(RectLib::SetTerm, Text::Cat("LETTER_", letter_)); }
//         FormObject text_{*this, "root/text"};   // the same widget in every form
//         int letter_ = 0;
//     };
//     const auto described = DescribeWindow<WndLetter>("WndLetter")
//                                .Operation("BtnAnswer", &WndLetter::BtnAnswer);
//
// The map's launcher.h declares its opener, and the window's source defines it with PrefabWindow.
//
// A window has four names, and says one of them at most. Its object is called like its template ("WndBank");
// under that name GameFlow counts who is in use. Its element (<Window name="WndBank" element="Bank">) stands
// in the list of open windows. And the map, which holds still as long as something covers it, knows it by its
// RegistryName.
#pragma once

#include <string>

#include "engine/template/forms.h"
#include "game/ui/orientation.h"
#include "game/ui/rect_content.h"

class MapSounds;

class Window : public OrientationListener {
public:
    static constexpr int kFrameOrder = 100;  // after the map and the levels

    bool IsOpen() const { return open_; }  // from Open until Close, whether it can be seen yet or not
    void Close();                          // of a closed one: nothing
    virtual void BtnClose();               // with the sound

    void Update() final;
    void OnDestroy() override;
    void OrientationChanged() override;

protected:
    // Every WndOpen stores what it was told and calls this, which fills the widgets. The player sees the
    // window so many frames later; with 0 it waits for Show.
    void Open(int frames = 3);
    void Show();

    static void AudioBtnClick();  // the sound of all buttons but the closing one

    // ---- What a window may want to say
    virtual std::string RegistryName() const;   // "Windows::" and its class; empty: the map needn't care
    virtual void UpdateWidgets() {}             // fills all forms; also after a turn: it may bring a new one
    virtual void EachFrame() {}                 // while it is open
    virtual void BackKey() { BtnClose(); }      // pressed while no other window is above this one
    virtual void AudioOpen(MapSounds& sounds);  // paper, unless it is something finer
    virtual void OnShown() {}
    virtual void OnClosed() {}

private:
    void Leave();

    bool open_ = false;
    std::string category_, element_;  // what it is called on the screen's list
    int frames_until_shown_ = 0;      // 0: it is shown, or waits for Show
};

// The window of this name, for its opener: the one that is there, else a new one from its template.
Object PrefabWindowCreate(std::string_view prefab_name);
template <class T>
Ref<T> PrefabWindow(std::string_view prefab_name) {
    return PrefabWindowCreate(prefab_name).template Get<T>();
}

// A new one in any case, from a template in any folder ("Auction/WndLottery903"); the old one leaves first.
Object PrefabWindowCreateAnew(std::string_view path, std::string_view name);
template <class T>
Ref<T> PrefabWindowAnew(std::string_view path, std::string_view name) {
    return PrefabWindowCreateAnew(path, name).template Get<T>();
}

// Tells templates about a window, with the operation that its close button calls.
template <class T>
Describe<T> DescribeWindow(std::string_view name) {
    return Describe<T>(name).Operation("BtnClose", &Window::BtnClose);
}
