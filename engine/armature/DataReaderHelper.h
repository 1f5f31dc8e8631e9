#pragma once

#include "engine/armature/ArmatureDataManager.h"
#include "engine/armature/data/ArmatureFile.h"
#include "engine/base/JobQueue.h"

#include <unordered_set>

namespace ccs {

/// Loads armature files into the ArmatureDataManager, either immediately or one after another on a background thread.
class DataReaderHelper : public cc::Ref {
public:
    struct Request {
        std::string path;
        bool loadsOwnSheets = false;
        std::string imagePath{}, plistPath{};   // of a separate sprite sheet
        ArmatureDataManager::Progress progress{};
    };

    static DataReaderHelper* getInstance();
    static void purge();   // drops unfinished requests, and doesn't call their `progress`

    // A known file isn't read again. addDataFromFile immediately adds a file that is still loading in the background.
    void addDataFromFile(const std::string& path, bool loadsOwnSheets);
    void addDataFromFileAsync(Request request);
    /// Adds the records in the text of a file. The extension of the path selects the format.
    void addData(std::string_view text, const std::string& path, bool loadsOwnSheets = false);
    void removeConfigFile(const std::string& path);   // if the file is still loading, its records won't be added
    void removeConfigFiles();

private:
    struct Job : Request {
        std::string content;
        ArmatureDatas others;   // the armatures that existed at the time of the request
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
    int _batchSize = 0;   // the number of jobs since the queue was last empty
    cc::JobQueue _queue{"armatures"};
};

}
