// An answer of the platform library that comes later: a function hears it, or somebody looks now and then.
#pragma once

#include <functional>
#include <memory>
#include <optional>

namespace zevro {

template <class Value>
using WhenAnswered = std::function<void(Value)>;

template <class Value>
class Awaited {
public:
    template <class Request>
    explicit Awaited(Request request) {  // is given the function that is to hear the answer
        request([value = value_](Value answer) { *value = std::move(answer); });
    }
    bool Done() const { return value_->has_value(); }
    const Value& Get() const { return **value_; }

private:
    std::shared_ptr<std::optional<Value>> value_ = std::make_shared<std::optional<Value>>();
};

}  // namespace zevro
