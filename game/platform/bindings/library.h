// The game calls the platform library. The library is a file beside the program; its entries are plain
// functions, declared in platformlib/ and found by their names when they are first called:
//
//     LIBRARY(zevro_ShowOffer)(placement);
//
// How it calls back: callbacks.h. Only the bindings include the two.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/device/library.h"

const SharedLibrary& PlatformLibrary();
void LogMissingEntry(const char* name);

// ---- What the game hands over. Texts are copies that last as long as the call; all else goes as it is.

// A view of nothing (not of an empty text) arrives as null.
class TextArgument {
public:
    TextArgument(std::string_view text) : copy_(text), is_there_(text.data()) {}
    TextArgument(const std::string& text) : TextArgument(std::string_view(text)) {}
    operator const char*() const { return is_there_ ? copy_.c_str() : nullptr; }

private:
    const std::string copy_;
    const bool is_there_;
};

// A list ends with a null.
class TextsArgument {
public:
    TextsArgument(const std::vector<std::string>& texts) {
        for (const std::string& text : texts) pointers_.push_back(text.c_str());
        pointers_.push_back(nullptr);
    }
    operator const char* const*() const { return pointers_.data(); }

private:
    std::vector<const char*> pointers_;
};

template <class Parameter>
struct ArgumentFor {
    using Type = Parameter;
};
template <>
struct ArgumentFor<const char*> {
    using Type = TextArgument;
};
template <>
struct ArgumentFor<const char* const*> {
    using Type = TextsArgument;
};

// ---- An entry. One that is missing does nothing and answers with nothing; the log says so once. So does an
// operation on an object that the library could not make.

template <class Function>
class LibraryEntry;

template <class Result, class... Parameters>
class LibraryEntry<Result(Parameters...)> {
public:
    explicit LibraryEntry(const char* name) : function_(PlatformLibrary().Find<Result(Parameters...)>(name)) {
        if (!function_) LogMissingEntry(name);
    }
    explicit operator bool() const { return function_; }

    Result operator()(typename ArgumentFor<Parameters>::Type... arguments) const {
        return function_ && HasObject(arguments...) ? function_(arguments...) : Result();
    }

private:
    static bool HasObject() { return true; }
    template <class First>
    static bool HasObject(const First& first, const auto&...) {
        if constexpr (std::is_pointer_v<First> && std::is_class_v<std::remove_pointer_t<First>>)
            return first != nullptr;
        return true;
    }

    Result (*const function_)(Parameters...);
};

// Looked up at the first call, and kept.
#define LIBRARY(name)                                             \
    ([]() -> const LibraryEntry<decltype(::name)>& {              \
        static const LibraryEntry<decltype(::name)> entry(#name); \
        return entry;                                             \
    }())

// ---- What comes back. Texts belong to the library, so they are copied at once.

inline std::optional<std::string> Copied(const char* text) {
    return text ? std::optional<std::string>(text) : std::nullopt;
}
inline std::string CopiedOrEmpty(const char* text) { return text ? text : ""; }
