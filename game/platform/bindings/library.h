// Calls functions of the platform library. The library is a file beside the program; its functions are
// declared in platformlib/ and looked up by name at the first call:
//
//     LIBRARY(zevro_ShowOffer)(placement);
//
// callbacks.h has the calls in the other direction. Only the bindings include these two headers.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/device/library.h"

const SharedLibrary& PlatformLibrary();
void LogMissingEntry(const char* name);

// ---- Arguments. Texts are copied for the duration of the call; other values are passed unchanged.

// A string_view without data is passed as null, an empty text as "".
class TextArgument {
public:
    TextArgument(std::string_view text) : copy_(text), is_there_(text.data()) {}
    TextArgument(const std::string& text) : TextArgument(std::string_view(text)) {}
    operator const char*() const { return is_there_ ? copy_.c_str() : nullptr; }

private:
    const std::string copy_;
    const bool is_there_;
};

// The array ends with a null pointer.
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

// ---- A function of the library. If it is missing, calls do nothing and return an empty result, and the log
// reports it once. Calls on a null object do nothing, either.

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

// The function is looked up at the first call.
#define LIBRARY(name)                                             \
    ([]() -> const LibraryEntry<decltype(::name)>& {              \
        static const LibraryEntry<decltype(::name)> entry(#name); \
        return entry;                                             \
    }())

// ---- Results. Texts belong to the library and are copied at once.

inline std::optional<std::string> Copied(const char* text) {
    return text ? std::optional<std::string>(text) : std::nullopt;
}
inline std::string CopiedOrEmpty(const char* text) { return text ? text : ""; }
