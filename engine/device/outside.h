// The roads out of the program: web requests, the system's browser, notifications.
// Each is an interface with a real implementation and one that tests put in its place.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/files.h"

// A running request. It works on a thread of its own and is polled from the main thread; dropping it ends it.
class WebRequest {
public:
    virtual ~WebRequest() = default;
    virtual bool Done() const = 0;
    virtual float Progress() const = 0;  // 0 to 1
    virtual int Status() const = 0;      // HTTP status; 0: no answer
    bool Good() const { return Done() && Status() >= 200 && Status() < 300; }
};

struct Notification {
    std::string title, text;
    int64_t at = 0;  // seconds since 1970
};

class Outside {
public:
    virtual ~Outside() = default;
    virtual std::unique_ptr<WebRequest> Head(const std::string& address, float time_out_seconds) = 0;
    // The file appears, or is replaced, when all of it has arrived with a good status; else nothing changes.
    // `size`: in bytes, where it is known. Nothing else is taken then, and what has come when the connection breaks
    // stays beside it: the next call goes on there.
    virtual std::unique_ptr<WebRequest> Fetch(const std::string& address, const Files::Path& into,
                                              int64_t size = 0) = 0;
    virtual bool Browse(const std::string& address) = 0;
    virtual void Schedule(const std::vector<Notification>& all) = 0;  // replaces what was scheduled before

    static Outside& Get();
    static void Use(std::unique_ptr<Outside> other);  // empty: the real one again
};

// Only http and https, and nothing that a shell or a browser could take for something else.
bool IsWebAddress(std::string_view address);
