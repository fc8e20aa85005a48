// A shared library that the program opens when it runs, and may do without. It stays open: what was found in
// it stays valid.
#pragma once

#include "engine/base/files.h"

class SharedLibrary {
public:
    explicit SharedLibrary(const Files::Path& file);  // a line in the log when it can't be opened
    explicit operator bool() const { return native_; }

    template <class Function>
    Function* Find(const char* name) const {  // null: it has no such entry
        return reinterpret_cast<Function*>(Address(name));
    }

private:
    void* Address(const char* name) const;
    void* const native_;
};
