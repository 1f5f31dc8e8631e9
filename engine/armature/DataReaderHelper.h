#pragma once

#include "engine/armature/ArmatureDataManager.h"
#include "engine/armature/data/ArmatureFile.h"
#include "engine/base/Scheduler.h"

#include <deque>
#include <future>
#include <unordered_set>

namespace ccs {

/// Brings armature files into the ArmatureDataManager, at once or in the background. There one file after the other is
/// decoded by a thread that shares nothing with the game; the main thread hands over at most one of them a frame.
class DataReaderHelper : public cc::Ref {
public:
    struct Request {
        std::string path;
        bool loadsOwnSheets = false;
        std::string imagePath{}, plistPath{};   // of another sheet
        ArmatureDataManager::Progress progress{};
    };

    static DataReaderHelper* getInstance();
    static void purge();   // what is not done yet is dropped, and nobody is told
    ~DataReaderHelper() override;

    // A file that was asked for before is not read again.
    void addDataFromFile(const std::string& path, bool loadsOwnSheets);
    void addDataFromFileAsync(Request request);
    void removeConfigFile(const std::string& path) { _knownFiles.erase(path); }

private:
    struct Job : Request {
        std::string content;
    };

    void decodeNext();
    void addDataAsyncCallBack();
    static void finish(const Job& job, ArmatureFile file);
    float getProgress() const;

    std::unordered_set<std::string> _knownFiles;
    std::deque<Job> _jobs;
    int _batchSize = 0;                     // of the jobs since there was none
    cc::RefPtr<cc::Scheduler> _scheduler;   // calls it while there are some
    std::future<ArmatureFile> _decoded;     // of the first job; last, so that its thread ends before the job does
};

}
