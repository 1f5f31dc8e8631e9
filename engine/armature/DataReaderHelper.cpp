#include "engine/armature/DataReaderHelper.h"

#include "engine/base/Complaint.h"
#include "engine/base/Scheduler.h"
#include "engine/file/FileUtils.h"

namespace ccs {

namespace {

DataReaderHelper* instance = nullptr;

bool isJson(const std::string& path) { return path.ends_with(".json") || path.ends_with(".ExportJson"); }

ArmatureFile decode(std::string_view text, const std::string& path, const ArmatureDatas& others)
{
    return isJson(path) ? readJsonArmatures(text, path) : readXmlArmatures(text, path, &others);
}

ArmatureFile decodeNow(std::string_view text, const std::string& path)
{
    ArmatureFile file = decode(text, path, ArmatureDataManager::getInstance()->getArmatureDatas());
    if (file.needsOtherArmatures) file.complain("an animation belongs to no armature");
    return file;
}

void addRecords(const ArmatureFile& file, const std::string& configFilePath)
{
    auto* manager = ArmatureDataManager::getInstance();
    for (ArmatureData* data : file.armatures) manager->addArmatureData(data->name, data, configFilePath);
    for (AnimationData* data : file.animations) manager->addAnimationData(data->name, data, configFilePath);
    for (TextureData* data : file.textures) manager->addTextureData(data->name, data, configFilePath);
}

}

DataReaderHelper* DataReaderHelper::getInstance()
{
    if (!instance) instance = new DataReaderHelper;
    return instance;
}

void DataReaderHelper::purge()
{
    if (auto* old = std::exchange(instance, nullptr)) old->release();
}

void DataReaderHelper::addDataFromFile(const std::string& path, bool loadsOwnSheets)
{
    if (Job* job = findJob(path)) {
        job->isWanted = false;   // otherwise `finish` would add the file again
        job->loadsOwnSheets |= loadsOwnSheets;
        return add(*job, decodeNow(job->content, path));
    }
    if (_knownFiles.contains(path)) return;
    if (!isJson(path) && !path.ends_with(".xml"))
        return cc::complain(path + ": an armature file ends in .xml, .json or .ExportJson");
    const std::string content = cc::FileUtils::getInstance()->getStringFromFile(path);
    // Not marked as known, because a game may create the file later.
    if (content.empty()) return cc::complain(path + ": no such armature file");
    _knownFiles.insert(path);
    addData(content, path, loadsOwnSheets);
}

void DataReaderHelper::addDataFromFileAsync(Request request)
{
    if (_knownFiles.contains(request.path)) {
        if (request.progress) request.progress(getProgress());
        return;
    }
    const auto job = std::make_shared<Job>(std::move(request));
    job->content = cc::FileUtils::getInstance()->getStringFromFile(job->path);
    job->others = ArmatureDataManager::getInstance()->getArmatureDatas();
    if (!job->content.empty()) _knownFiles.insert(job->path);
    else cc::complain(job->path + ": no such armature file");
    _jobs.push_back(job);
    if (++_batchSize == 1) decodeNext();
}

void DataReaderHelper::addData(std::string_view text, const std::string& path, bool loadsOwnSheets)
{
    const ArmatureFile file = decodeNow(text, path);
    addRecords(file, path);
    if (!loadsOwnSheets) return;
    for (const auto& sheet : file.sheets)
        ArmatureDataManager::getInstance()->addSpriteFrameFromFile(sheet + ".plist", sheet + file.imageExtension, path);
}

void DataReaderHelper::removeConfigFile(const std::string& path)
{
    _knownFiles.erase(path);
    if (Job* job = findJob(path)) job->isWanted = false;
}

void DataReaderHelper::removeConfigFiles()
{
    _knownFiles.clear();
    for (const auto& job : _jobs) job->isWanted = false;
}

DataReaderHelper::Job* DataReaderHelper::findJob(const std::string& path) const
{
    const auto found = std::ranges::find_if(_jobs, [&](auto& job) { return job->isWanted && job->path == path; });
    return found == _jobs.end() ? nullptr : found->get();
}

/// Decodes one file at a time: so no frame adds the records of more than one file, which would delay it.
void DataReaderHelper::decodeNext()
{
    const auto job = _jobs.front();
    _queue.run(
        [job](std::stop_token) {
            if (!job->content.empty()) job->file = decode(job->content, job->path, job->others);
        },
        [this, job] { finish(*job); }, cc::Scheduler::getInstance());
}

void DataReaderHelper::finish(Job& job)
{
    _jobs.pop_front();
    if (_jobs.empty()) _batchSize = 0;
    else decodeNext();
    if (job.isWanted) add(job, job.file.needsOtherArmatures ? decodeNow(job.content, job.path) : job.file);
    if (job.progress) job.progress(getProgress());   // last, because it may purge this object
}

/// Adds sprite sheets and the records of JSON files without the name of the armature file, so they stay when that file
/// is removed.
void DataReaderHelper::add(const Job& job, const ArmatureFile& file)
{
    auto* manager = ArmatureDataManager::getInstance();
    addRecords(file, isJson(job.path) ? "" : job.path);

    if (!job.imagePath.empty() && !job.plistPath.empty()) manager->addSpriteFrameFromFile(job.plistPath, job.imagePath);
    if (!job.loadsOwnSheets) return;
    for (const auto& sheet : file.sheets) {
        const bool hasPng = cc::FileUtils::getInstance()->isFileExist(sheet + ".png");
        manager->addSpriteFrameFromFile(sheet + ".plist", sheet + (hasPng ? ".png" : file.imageExtension));
    }
}

float DataReaderHelper::getProgress() const
{
    return _jobs.empty() ? 1 : float(_batchSize - _jobs.size()) / _batchSize;
}

}
