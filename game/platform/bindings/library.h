// How the game and the platform library speak with each other. The library is a file beside the program; its
// entries are plain functions, declared in platformlib/. The game calls one by its name:
//
//     LIBRARY(zevro_ShowOffer)(placement);
//
// The library calls a method of the game's through a plain function and the object:
//
//     LIBRARY(zevro_DispatchStoreEvents)(&handler, CallOf<&IStoreHandler::OnRequestFinished>);
//
// Only the bindings include this.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/device/library.h"
#include "game/platform/bindings/answers.h"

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

// ---- An entry of the library. One that is missing does nothing and answers with nothing, and so does an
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

// ---- What the library calls: CallOf<&Game::Method>, with the Game as its context.

// The form in which a value of the game's crosses. Records of the library add their own.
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

// ---- An answer that comes once, later: the function that waits for it is the context.
//
//     const auto& entry = LIBRARY(zevro_SignUpAsync);
//     entry(Waiting(entry, std::move(done)), Answered<bool>);

// When there is no entry to ask, it hears of nothing at once.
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
