#pragma once

#include "engine/armature/ArmatureDataManager.h"
#include "engine/armature/data/ArmatureFile.h"
#include "engine/base/JobQueue.h"

#include <unordered_set>

namespace ccs {

/// Brings armature files into the ArmatureDataManager, at once or in the background, where a thread decodes one after the
/// other.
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

    // A file that was found before is not read again. One that is still on its way is brought in at once.
    void addDataFromFile(const std::string& path, bool loadsOwnSheets);
    void addDataFromFileAsync(Request request);
    /// What a file at that path would bring: its extension tells the format.
    void addData(std::string_view text, const std::string& path, bool loadsOwnSheets = false);
    void removeConfigFile(const std::string& path);   // one that is on its way will bring nothing
    void removeConfigFiles();

private:
    struct Job : Request {
        std::string content;
        ArmatureDatas others;   // that were there when it was asked for
        ArmatureFile file{path};
        bool isWanted = true;
    };

    Job* findJob(const std::string& path) const;
    void decodeNext();
    void finish(Job& job);
    static void add(const Job& job, const ArmatureFile& file);
    float getProgress() const;

    std::unordered_set<std::string> _knownFiles;
    std::deque<std::shared_ptr<Job>> _jobs;
    int _batchSize = 0;   // of the jobs since there was none
    cc::JobQueue _queue{"armatures"};
};

}
