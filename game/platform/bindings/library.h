// How the game and the platform library speak with each other. The library is a file beside the program. Its
// entries are plain functions, found by their names when they are first called:
//
//     LIBRARY(zevro_ShowOffer)(placement);
//
// An entry that is not there does nothing and answers with nothing; the log says so once. So does an
// operation on an object of the library that could not be made. Only the bindings include this.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/device/library.h"
#include "game/platform/bindings/answers.h"

const SharedLibrary& PlatformLibrary();
void LogMissingEntry(const char* name);

// ---- What the game hands over. It is copied for the call, whose end is the end of the copy.

// A view of nothing (not of an empty text) arrives as null.
class TextForLibrary {
public:
    explicit TextForLibrary(std::string_view text) : copy_(text), is_there_(text.data()) {}
    operator const char*() const { return is_there_ ? copy_.c_str() : nullptr; }

private:
    const std::string copy_;
    const bool is_there_;
};

// An array with a null at its end.
class TextsForLibrary {
public:
    explicit TextsForLibrary(std::vector<std::string> texts) : texts_(std::move(texts)) {
        for (const std::string& text : texts_) pointers_.push_back(text.c_str());
        pointers_.push_back(nullptr);
    }
    operator const char* const*() const { return pointers_.data(); }

private:
    const std::vector<std::string> texts_;
    std::vector<const char*> pointers_;
};

template <class Function>
class LibraryEntry;

template <class Result, class... Parameters>
class LibraryEntry<Result(Parameters...)> {
public:
    explicit LibraryEntry(const char* name) : function_(PlatformLibrary().Find<Result(Parameters...)>(name)) {
        if (!function_) LogMissingEntry(name);
    }
    explicit operator bool() const { return function_; }

    template <class... Values>
    Result operator()(const Values&... values) const {
        return function_ && HasObject(values...) ? function_(Hand(values)...) : Result();
    }

private:
    static bool HasObject() { return true; }
    template <class First, class... Rest>
    static bool HasObject(const First& first, const Rest&...) {
        if constexpr (std::is_class_v<std::remove_pointer_t<First>>) {
            if constexpr (std::is_pointer_v<First>) return first != nullptr;
        }
        return true;
    }

    template <class Value>
    static decltype(auto) Hand(const Value& value) {
        if constexpr (std::is_convertible_v<const Value&, std::string_view> &&
                      !std::is_null_pointer_v<Value>) {
            return TextForLibrary(value);
        } else {
            return (value);
        }
    }
    Result (*const function_)(Parameters...);
};

#define LIBRARY(entry)                                           \
    ([]() -> const LibraryEntry<decltype(::entry)>& {            \
        static const LibraryEntry<decltype(::entry)> it(#entry); \
        return it;                                               \
    }())

// ---- What comes back. Texts belong to the library, so they are copied at once.

inline std::optional<std::string> Copied(const char* text) {
    return text ? std::optional<std::string>(text) : std::nullopt;
}
inline std::string CopiedOrEmpty(const char* text) { return text ? text : ""; }

// ---- What the library calls: a plain function with a context, which is the game's object. CallOf is such a
// function for one of its methods:
//
//     LIBRARY(zevro_DispatchStoreEvents)(&handler, CallOf<&IStoreHandler::OnRequestFinished>);

// How a value crosses. Records of the library add their own.
template <class Value>
struct Plain {
    using Type = Value;
    static Value Read(Value value) { return value; }
};
template <>
struct Plain<void> {
    using Type = void;
};
template <>
struct Plain<bool> {
    using Type = int32_t;
    static bool Read(int32_t value) { return value != 0; }
};
template <>
struct Plain<std::string_view> {
    using Type = const char*;
    static std::string_view Read(const char* text) { return text ? text : std::string_view(); }
};

template <auto Method>
struct MethodCall;
template <class Game, class Result, class... Values, Result (Game::*Method)(Values...)>
struct MethodCall<Method> {
    static typename Plain<Result>::Type Call(void* game, typename Plain<Values>::Type... values) {
        return (static_cast<Game*>(game)->*Method)(Plain<Values>::Read(values)...);
    }
};
template <auto Method>
inline constexpr auto* CallOf = &MethodCall<Method>::Call;

// ---- An answer that comes once, later: the function that waits for it is the context. When there is no
// entry to ask, it hears of nothing at once.

template <class Value, class Entry>
void* Waiting(const Entry& entry, zevro::WhenAnswered<Value> answered) {
    if (!answered) return nullptr;
    if (entry) return new zevro::WhenAnswered<Value>(std::move(answered));
    answered(Value());
    return nullptr;
}

template <class Value>
void Answered(void* context, typename Plain<Value>::Type value) {
    if (!context) return;
    const std::unique_ptr<zevro::WhenAnswered<Value>> waiting(
        static_cast<zevro::WhenAnswered<Value>*>(context));
    (*waiting)(Plain<Value>::Read(value));
}
