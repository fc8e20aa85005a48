// Small components that designers put on texts.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/component.h"

// Reveals a text letter by letter, as dialogues do.
class TextRunningChar : public Component {
public:
    float Time() const { return t_; }
    void SetTime(float t);                // the share that can be read, 0 to 1
    void SetText(std::string_view text);  // nothing of it can be read until the next UpdateText
    void SetTextAlpha(float alpha);       // shows with the next UpdateText
    void UpdateText();

private:
    Color& FontColor();

    float t_ = 1;
    std::optional<Color> font_color_;  // the label's own, taken at the first use
    std::string set_text_;
};

// Strikes the text through.
class TextCrossOut : public Component {
public:
    void Awake() override;
};

// Keeps two blocks centred whose widths change with the language: texts, or pictures beside texts.
class TextTwoBlocksCenter : public Component {
public:
    Object goLeft, goRight;

    void Awake() override;
    void Update() override { UpdatePos(); }
    void UpdatePos();

protected:
    virtual float GetWidth(Object go) const;

private:
    float init_x_ = 0, left_ = 0, right_ = 0;
};

class ImgTextTwoBlocksCenter : public TextTwoBlocksCenter {
    float GetWidth(Object go) const override;
};

// Spreads two flexible buttons over its width, with three equal gaps.
class ButtonTwoBlocksCenter : public Component {
public:
    Object goLeft, goRight;

    void Awake() override { UpdatePos(); }
    void Update() override { UpdatePos(); }
    void UpdatePos();
};

// The light colour of words on buttons and ribbons.
class TextUniformColor : public Component {
public:
    enum TUC_kind { BigButton, VioletTitle };
    TUC_kind kind = BigButton;

    void Awake() override;
};

// Some translations write tabs and line breaks as a backslash and a letter.
class FixLocTextTabsNL : public Component {
public:
    void Update() override;

private:
    int frames_ = 3;  // until the translation stands there
};

// Only for players of some languages, or for all but some.
class LanguageDependent : public Component {
public:
    enum t_wfs_enum { ONE_IN_LIST, EXCEPT_IN_LIST };
    t_wfs_enum mode = ONE_IN_LIST;
    std::vector<std::string> LanguageList;  // codes

    void Awake() override;
};

// Keeps the text fields of both orientations in step, as one field.
class InputFieldSync : public Component {
public:
    Object HInput, VInput;

    void Awake() override;
    const std::string& GetString() const { return str_; }
    void SetString(std::string_view text);
    bool IsReturnPressed();  // now, or a field was submitted since somebody asked

    void OnValueChanged(const std::string& text_latest) { SetString(text_latest); }
    void OnValueEntered(const std::string& text_latest) { str_ = text_latest; }
    void OnSubmitted(const std::string&) { submitted_ = true; }

private:
    std::string str_;
    bool submitted_ = false;
};
