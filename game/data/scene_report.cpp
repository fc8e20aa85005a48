#include "game/data/scene_report.h"

#include <future>
#include <mutex>
#include <optional>
#include <utility>

#include "game/data/player/device.h"
#include "game/data/player/saved_fields.h"
#include "game/data/player/versions.h"
#include "game/data/report_event.h"
#include "game/data/tools/packed_xml.h"

namespace GameCoreData {

namespace {

constexpr const char* kFile = "log.status";
constexpr const char* kOutcome = "manual_exit_suspend";

std::string writers_version;

// The report is saved every second by a worker thread, so that no frame waits for the disk. While one note is
// being written, only the newest of the following ones is kept.
struct Note {
    pugi::xml_document document;
    Files::Path folder;
};
std::mutex lock;
std::optional<Note> next;
bool is_storing = false;
std::future<void> worker;

void StoreNotes() {
    while (true) {
        std::unique_lock guard(lock);
        is_storing = next.has_value();
        if (!is_storing) return;
        const Note note = std::move(*next);
        next.reset();
        guard.unlock();
        (void)Files::Write(note.folder / kFile, PackXml(note.document));  // a lost report does no harm
    }
}

const SavedFields kFields = {
    Value("CODE_VERSION", writers_version),
    Value("QUANTUM_END_SCHEDULED", QUANTUM_END_SCHEDULED),
    Value("QUANTUM_END_P1", QUANTUM_END_P1),
    Value("QUANTUM_END_P2", QUANTUM_END_P2),
    Value("QUANTUM_END_P3", QUANTUM_END_P3),
    Value("QUANTUM_END_P4", QUANTUM_END_P4),
    Value("QUANTUM_END_P5", QUANTUM_END_P5),
    Value("QUANTUM_END_P6", QUANTUM_END_P6),
    Value("QUANTUM_END_P7", QUANTUM_END_P7),
    Value("QUANTUM_END_P8", QUANTUM_END_P8),
    Value("QUANTUM_END_M3_PASS", QUANTUM_END_M3_PASS),
    Value("QUANTUM_END_M3_PROGRESS", QUANTUM_END_M3_PROGRESS),
    Value("QUANTUM_END_M3_STEPSMADE", QUANTUM_END_M3_STEPSMADE),
    Value("QUANTUM_END_M3_GAMEPLAY_TIME", QUANTUM_END_M3_GAMEPLAY_TIME),
    Value("QUANTUM_END_M3_BOOSTER_USED_COUNT", QUANTUM_END_M3_BOOSTER_USED_COUNT),
    Value("QUANTUM_END_M3_COUNTER", QUANTUM_END_M3_COUNTER),
    Value("LOGHO_UNFOUND_P1", LOGHO_UNFOUND_P1),
    Value("LOGHO_UNFOUND_P2", LOGHO_UNFOUND_P2),
    Value("LOGHO_UNFOUND_P3", LOGHO_UNFOUND_P3),
    Value("LOGHO_UNFOUND_P4", LOGHO_UNFOUND_P4),
    Value("LOGHO_UNFOUND_P5", LOGHO_UNFOUND_P5),
    Value("LOGHO_UNFOUND_P6", LOGHO_UNFOUND_P6),
    Value("LOGHO_UNFOUND_P7", LOGHO_UNFOUND_P7),
};

void ReportQuantumEnd(std::string_view axis, uint32_t quantum) {
    zevro::report_game_quantum_end(axis, quantum, QUANTUM_END_P2, false, QUANTUM_END_P3, kOutcome,
                                   QUANTUM_END_P4, QUANTUM_END_P5);
}

void Report() {
    ReportQuantumEnd("AllScenes", QUANTUM_END_P1);
    ReportQuantumEnd(QUANTUM_END_P8, QUANTUM_END_P1);
    ReportQuantumEnd(QUANTUM_END_P7, QUANTUM_END_P6);
    zevro::report_mission_end(QUANTUM_END_P7, false, kOutcome);
    if (QUANTUM_END_P1 == 4) {
        ZevroReportEvent("ce_mthree_result")
            .AddStr(std::to_string(QUANTUM_END_P6))
            .AddInt(QUANTUM_END_M3_PASS)
            .AddInt(BalanceVersionGet())
            .AddBool(false)
            .AddInt(QUANTUM_END_M3_PROGRESS)
            .AddInt(QUANTUM_END_M3_STEPSMADE)
            .AddInt(QUANTUM_END_M3_GAMEPLAY_TIME)
            .AddInt(QUANTUM_END_M3_BOOSTER_USED_COUNT)
            .AddInt(QUANTUM_END_M3_COUNTER)
            .Send();
    } else if (IfFirstVersionSameOrNewer(writers_version, "1.4.300")) {  // older games didn't save these
        ZevroReportEvent("ce_ho_items")
            .AddStr(LOGHO_UNFOUND_P1)
            .AddStr(kOutcome)
            .AddInt(LOGHO_UNFOUND_P2)
            .AddInt(LOGHO_UNFOUND_P4)
            .AddStr(LOGHO_UNFOUND_P5)
            .AddStr(LOGHO_UNFOUND_P6)
            .AddStr(LOGHO_UNFOUND_P7)
            .Send();
    }
}

}  // namespace

void SaveLogStatus() {
    writers_version = GetCodeVersion();
    Note note{{}, DirectorySaveGet()};
    kFields.Write(note.document.append_child("Data"));
    const std::lock_guard guard(lock);
    next = std::move(note);
    if (!std::exchange(is_storing, true)) worker = std::async(std::launch::async, StoreNotes);
}

void WaitForLogStatus() {
    if (worker.valid()) worker.wait();
}

void LoadAndExecLogStatus() {
    WaitForLogStatus();
    pugi::xml_document document;
    if (!ReadPackedXml(kFile, document)) return;
    writers_version.clear();
    kFields.Read(document.child("Data"));
    if (!QUANTUM_END_SCHEDULED) return;
    Report();
    QUANTUM_END_SCHEDULED = false;
    SaveLogStatus();
}

}  // namespace GameCoreData
