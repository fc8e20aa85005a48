// What the scenes of content/gallery need: windows that show believable words before their rules exist.
#include <algorithm>

#include "engine/app/screen.h"
#include "engine/draw/image.h"
#include "engine/draw/label.h"
#include "engine/template/forms.h"
#include "engine/template/templates.h"
#include "engine/ui/elements.h"
#include "game/ui/flexible_button.h"
#include "game/ui/flexible_title.h"

namespace {

// Puts words, a picture or a count on a widget of the window that was opened on the same object.
struct GalleryFill : Component {
    std::string path, text, pic, count;
    bool off = false;

    void Fill(Object window) const {
        for (const Object widget : Forms::Find(window, path)) {
            widget.SetActive(!off);
            if (!text.empty()) SetWords(widget, text);
            if (!count.empty()) SetWords(widget.Child("back/count"), count);
            if (pic.empty()) continue;
            const Object place = widget.Child("image") ? widget.Child("image") : widget;
            if (const Ref<Image> image = place.Get<Image>()) image->SetPicture(pic);
        }
    }

private:
    static void SetWords(Object widget, const std::string& words) {
        if (const auto title = widget.Get<WndFlexibleTitle>()) return title->SetText(words);
        if (const auto button = widget.Get<WndFlexibleButton>()) return button->SetText(words);
        if (const auto label = widget.Get<Label>()) label->SetText(words);
    }
};

// Opens a window without its rules.
struct GalleryWindow : Component {
    std::string window;

    void Start() override {
        const Object opened = Templates::Build(window, object.Parent());
        // Some windows keep their forms in templates of their own: "WndBank_HiPAD" stands below "H/iPAD".
        for (const std::string side : {"H", "V"}) {
            const std::string shape = Screen::IsPhone() ? "iPHONE" : "iPAD", form = window + "_" + side + shape;
            if (opened.Child(side + "/" + shape).ChildCount() > 0 || !Templates::Has(form)) continue;
            const Object place = opened.Child(side + "/" + shape) ? opened.Child(side + "/" + shape) : opened.Child(side);
            Templates::Build(form, place, shape);
        }
        for (const Ref<GalleryFill>& fill : object.AllBelow<GalleryFill>()) fill->Fill(opened);
        if (const auto element = opened.Get<Element>()) Elements::Show(element->category, element->name, true);
    }
};

const auto fill = Describe<GalleryFill>("GalleryFill")
                      .Field("path", &GalleryFill::path)
                      .Field("text", &GalleryFill::text)
                      .Field("pic", &GalleryFill::pic)
                      .Field("count", &GalleryFill::count)
                      .Field("off", &GalleryFill::off);
const auto window = Describe<GalleryWindow>("GalleryWindow").Field("window", &GalleryWindow::window);

}  // namespace
