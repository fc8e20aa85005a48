// One event for the platform's analytics, written as "name(argument, ...)":
//   ZevroReportEvent("ce_faction_lvl").AddInt(3).AddFactionNameByID(2).Send();
#pragma once

#include "engine/base/text.h"
#include "game/platform/bindings/reports.h"

class ZevroReportEvent {
public:
    explicit ZevroReportEvent(std::string_view name) : command_(name) { command_ += '('; }

    ZevroReportEvent& AddInt(int value) { return Add(std::to_string(value)); }
    ZevroReportEvent& AddFloat(float fvalue) { return Add(Text::Write(fvalue, 6)); }
    ZevroReportEvent& AddBool(bool value) { return Add(value ? "true" : "false"); }
    ZevroReportEvent& AddStr(std::string_view value) { return Add(Text::Cat('\'', value, '\'')); }
    ZevroReportEvent& AddFactionNameByID(int faction_id) {
        static constexpr std::string_view kNames[] = {"unknown",  "king",    "guard", "aristocracy",
                                                      "cardinal", "citizen", "sailor"};
        return AddStr(kNames[faction_id >= 1 && faction_id <= 6 ? faction_id : 0]);
    }

    void Send() const { zevro::report_custom_event(command_ + ")"); }

private:
    ZevroReportEvent& Add(const std::string& argument) {
        if (more_) command_ += ", ";
        command_ += argument;
        more_ = true;
        return *this;
    }

    std::string command_;
    bool more_ = false;
};
