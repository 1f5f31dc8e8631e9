#include "app/crash/IOSCrashHandler.h"

#include "app/Digests.h"
#include "engine/base/Log.h"

namespace app {
namespace {

constexpr char pendingReport[] = "pending-crash";
constexpr char openedReport[] = "pending-crash.opened";   // while a launch creates the report
constexpr char entityNote[] = "entity";   // key of the report's data; all other notes are device information

}

IOSCrashHandler::IOSCrashHandler(
    const platform::System& system, std::string docPath, std::string engineVersion, std::string server)
    : _fileUtils(std::move(docPath)),
      _deviceInfo(system),
      _networkUtils(system, _fileUtils, _deviceInfo, std::move(server)),
      _capture(_fileUtils.getDocPath(pendingReport))
{
    makeCurrent();
    setEngineVersion(std::move(engineVersion));
}

void IOSCrashHandler::setParam(const std::string& key, std::string value)
{
    _defaultEntity.params[key] = std::move(value);
    updateNotes();
}

void IOSCrashHandler::setEngineVersion(std::string version)
{
    _engineVersion = std::move(version);
    setParam("client_v", _engineVersion + '(' + _resVersion + ')');
}

void IOSCrashHandler::setResVersion(std::string version)
{
    _resVersion = std::move(version);
    setEngineVersion(_engineVersion);
}

void IOSCrashHandler::startCrashHandler()
{
    // Naming the stack frames reads the files of all libraries. If that crashes a launch, the next launch skips it.
    handlePendingCrash(openedReport, false);
    _fileUtils.renameFileAtDoc(pendingReport, openedReport);
    handlePendingCrash(openedReport, true);
    _networkUtils.postSavedReports(_defaultEntity.params["client_v"]);

    if (std::string error; !_capture.enable(error))
        cc::log("Warning: Could not enable crash reporter: %s", error.c_str());
    setParam("os_type", "IOS");
}

std::string IOSCrashHandler::getCrashMD5(const platform::CrashReport& crash)
{
    std::string text = crash.exception ? crash.exception->name + crash.exception->reason : "UnknownUnknown";
    text += crash.process.empty() ? "Unknown" : crash.process;
    text += crash.signalName + crash.signalCode;
    for (auto& frame : crash.frames) text += frame.symbol.empty() ? "nil" : frame.symbol;
    return md5(crash.frames.empty() ? text + "Unknown" : text);
}

void IOSCrashHandler::handlePendingCrash(const char* file, bool namesFrames)
{
    if (!_fileUtils.isFileExistAtDoc(file)) return;
    const auto bytes = _fileUtils.readFileAtDoc(file);
    auto crash = bytes ? platform::CrashReport::parse(*bytes) : std::nullopt;
    if (crash && namesFrames) crash->nameFrames();
    if (!bytes) cc::log("Could not load crash report: it can't be read");
    else if (!crash) cc::log("Could not parse crash report");
    else if (!saveReportOf(*crash)) return;   // the next launch tries again
    _fileUtils.deleteFileAtDoc(file);
}

bool IOSCrashHandler::saveReportOf(const platform::CrashReport& crash)
{
    _crashID = crash.uuid;
    Entries notes = crash.notes;
    MyPostEntity report = MyFileUtils::fromJSON(notes[entityNote]).value_or(_defaultEntity);
    notes.erase(entityNote);
    DeviceInfo device(std::move(notes));
    device.setMemoryInfo(crash.memory);

    report.params["error_type"] = crash.exception ? "IOS_OBJC_EXCEPTION" : "IOS_NATIVE_ERROR";
    report.params["identify"] = getCrashMD5(crash);
    report.setFile(_crashID + ".di", device.text(crash.time));
    report.setFile(_crashID + ".crash", crash.text());
    if (_crashCallback) _crashCallback(report);
    cc::log("The last run crashed: %s", _fileUtils.getDocPath(_crashID + ".crash").c_str());
    return _fileUtils.entityToFile(report, _crashID + ".cfg");
}

/// A crashing process can't collect any data. So the data for its report are stored in advance whenever they change.
void IOSCrashHandler::updateNotes()
{
    Entries notes = _deviceInfo.getDeviceInfos();
    notes[entityNote] = MyFileUtils::toJSON(_defaultEntity);
    _capture.setNotes(notes);
}

}
