// check: reads every template and scene the way the game does, for tablets and for phones, and says what is wrong
// with them, by file and line: unknown widgets, fields and operations, values of the wrong kind, pictures, terms and
// sounds that nobody has.
//
//   check BUNDLES [CONTENT]      the packed bundles, and the author's folder that is newer than they are
#include <cstdio>
#include <set>

#include "engine/assets/bundle.h"
#include "engine/assets/terms.h"
#include "engine/base/log.h"
#include "engine/draw/picture.h"
#include "engine/template/build.h"

namespace {

// Windows come before their rules: what a class that is not written yet would answer can't be checked.
bool HasRules(const PlainTree& tree) {
    const std::string_view name = tree.root.name;
    return !name.starts_with("Wnd") || ComponentType::Named(name.substr(0, name.find('_')));
}

bool IsOperation(std::string_view call) {
    std::string_view name = Text::Trim(call.substr(0, call.find('(')));
    const size_t dot = name.find('.');
    const std::string_view owner = dot == name.npos ? std::string_view() : name.substr(0, dot);
    if (dot != name.npos) name.remove_prefix(dot + 1);
    for (const ComponentType* type : ComponentType::All()) {
        if (!owner.empty() && type->name != owner) continue;
        for (const auto& operation : type->operations) {
            if (operation.name == name) return true;
        }
    }
    return false;
}

void CheckNames(const PlainTree& tree, const PlainElement& element) {
    for (const PlainAttribute& attribute : element.attributes) {
        const auto complain = [&](std::string_view text) { Log::Error(tree.Where(attribute.origin), ": ", text); };
        const std::string& value = attribute.value;
        if (value.empty()) continue;
        if (attribute.name == "pic" && value[0] != '?' && !Picture::Find(value)) {
            complain(Text::Cat("nobody has drawn the picture \"", value, "\""));
        }
        if (attribute.name == "term" && !Terms::Has(value)) complain(Text::Cat("there is no term \"", value, "\""));
        const bool calls = attribute.name == "call" || attribute.name == "press" || attribute.name == "release";
        if (calls && HasRules(tree) && !IsOperation(value)) complain(Text::Cat("nobody answers to \"", value, "\""));
    }
    for (const PlainElement& component : element.components) CheckNames(tree, component);
    for (const PlainElement& child : element.children) CheckNames(tree, child);
}

void Check(const std::string& text, const std::string& source, const TemplateFile* widgets) {
    const TemplateFile file(text, source);
    if (!file.Error().empty()) return Log::Error(source, ":", file.ErrorLine(), ": ", file.Error());
    for (const std::string& name : file.Names()) {
        for (const bool phone : {false, true}) {
            const BuildPlan plan(Expand(file, name, widgets, phone));
            plan.Try();
            CheckNames(plan.Tree(), plan.Tree().root);
        }
    }
}

}  // namespace

int main(int count, char** words) {
    if (count < 2) return std::fprintf(stderr, "check BUNDLES [CONTENT]\n"), 2;
    std::set<std::string> faults;              // a fault in a widget shows in every use
    Log::Listen([&](Log::Kind kind, std::string_view line) {
        if (kind == Log::Kind::Error) faults.emplace(line);
    });
    if (count > 2) Assets::Overlay(words[2]);
    Assets::OpenBuiltIn(words[1]);
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(words[1], error)) {
        if (entry.path().extension() == ".zip" && entry.path().stem() != "builtin") Bundle::Open(entry.path());
    }
    if (const auto terms = Assets::Read(Bundle::Kind::Text, "terms")) Terms::Add(*terms, "terms");

    const std::string house = Assets::Read(Bundle::Kind::Template, "widgets").value_or("<Widgets/>");
    const TemplateFile widgets(house, "widgets.xml");
    size_t checked = 0;
    for (const Bundle bundle : Assets::Open()) {
        for (const Bundle::Kind kind : {Bundle::Kind::Template, Bundle::Kind::Scene}) {
            for (const std::string& name : bundle.Names(kind)) {
                if (Text::SameNoCase(name, "widgets")) continue;
                Check(bundle.Read(kind, name).value_or(""), name + ".xml", &widgets);
                checked++;
            }
        }
    }
    std::printf("%zu templates and scenes checked, %zu faults\n", checked, faults.size());
    return faults.empty() ? 0 : 1;
}
