// Functions of the game that the platform library calls. The library takes a plain function and a context
// pointer.
//
// For a method, the context is its object:
//
//     LIBRARY(zevro_DispatchStoreEvents)(&handler, CallOf<&IStoreHandler::OnRequestFinished>);
//
// For a single later answer, the context is the function that waits for it:
//
//     const auto& entry = LIBRARY(zevro_SignUpAsync);
//     entry(Waiting(entry, std::move(done)), Answered<bool>);
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <utility>

#include "game/platform/bindings/answers.h"

// How a value is passed by the library. Bindings add their own records.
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

// If the library lacks the entry, the function is called at once with an empty answer.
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
