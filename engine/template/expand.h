// From what an author wrote to a plain tree for one class of screen (tablet or phone): no widgets,
// parameters, repetitions, paths or variants are left, only objects, their attributes, components and clips,
// each with the line that it came from. Knows nothing of running objects: the game builds from these trees,
// the packer checks them.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/template/template_file.h"

// Where something was written; when a widget's inside is meant, also where the widget was used.
struct Origin {
    int file = 0, line = 0;
    int use = -1;
};

struct PlainAttribute {
    std::string name, value;
    Origin origin;
};

struct PlainElement {
    std::string kind;                      // Group, Image, Label, Particle; Clip, Key; a component
    std::string name;                      // of an object; may be empty
    std::optional<std::string> landscape;  // its path in the landscape form, if that is another
    Origin origin;
    std::vector<PlainAttribute> attributes;
    std::vector<PlainElement> components;  // clips among them
    std::vector<PlainElement> children;

    enum class Form : uint8_t { None, Landscape, Portrait };
    Form form = Form::None;  // the root of a window's form
    bool implied = false;    // not written itself: a name with a path leads through it

    const PlainAttribute* Attribute(std::string_view attribute) const;
};

struct PlainTree {
    PlainElement root;  // a Window, Template or Scene
    std::string owner;  // the class whose operations are called, unless a nearer component has them
    struct Complaint {
        Origin origin;
        std::string text;
    };
    std::vector<Complaint> complaints;
    std::vector<std::string> files;
    std::vector<Origin> uses;

    std::string Where(const Origin& origin) const;  // "widgets.xml:12 (used by WndTask.xml:30)"
};

// `name` is one of file.Names(). Faulty parts are left out and complained about.
PlainTree Expand(const TemplateFile& file, std::string_view name, const TemplateFile* house_widgets,
                 bool phone);
