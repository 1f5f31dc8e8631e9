#include "engine/armature/DataReaderHelper.h"

#include "engine/base/Log.h"
#include "engine/director/Director.h"
#include "engine/file/FileUtils.h"

namespace ccs {

namespace {

DataReaderHelper* instance = nullptr;

bool isJson(const std::string& path) { return path.ends_with(".json") || path.ends_with(".ExportJson"); }

ArmatureFile decode(const std::string& content, const std::string& path, const ArmatureDatas* others)
{
    if (!content.empty())
        return isJson(path) ? readJsonArmatures(content, path) : readXmlArmatures(content, path, others);
    cc::log("%s: no such armature file", path.c_str());
    return ArmatureFile(path);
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

DataReaderHelper::~DataReaderHelper()
{
    if (_scheduler) _scheduler->unscheduleUpdate(this);
}

void DataReaderHelper::addDataFromFile(const std::string& path, bool loadsOwnSheets)
{
    if (!_knownFiles.insert(path).second) return;
    if (!isJson(path) && !path.ends_with(".xml"))
        return cc::log("%s: no armature file, by its extension", path.c_str());

    auto* manager = ArmatureDataManager::getInstance();
    const ArmatureFile file =
        decode(cc::FileUtils::getInstance()->getStringFromFile(path), path, &manager->getArmatureDatas());
    addRecords(file, path);
    if (!loadsOwnSheets) return;
    for (const auto& sheet : file.sheets)
        manager->addSpriteFrameFromFile(sheet + ".plist", sheet + file.imageExtension, path);
}

void DataReaderHelper::addDataFromFileAsync(Request request)
{
    if (!_knownFiles.insert(request.path).second) {
        if (request.progress) request.progress(getProgress());
        return;
    }
    std::string content = cc::FileUtils::getInstance()->getStringFromFile(request.path);
    _jobs.push_back({std::move(request), std::move(content)});
    ++_batchSize;
    if (_jobs.size() > 1) return;
    _scheduler = cc::Director::getInstance()->getScheduler();
    _scheduler->schedulePerFrame([this](float) { addDataAsyncCallBack(); }, this, 0, false);
    decodeNext();
}

void DataReaderHelper::decodeNext()
{
    _decoded =
        std::async(std::launch::async, [&job = _jobs.front()] { return decode(job.content, job.path, nullptr); });
}

void DataReaderHelper::addDataAsyncCallBack()
{
    if (_decoded.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
    ArmatureFile file = _decoded.get();
    const Job job = std::move(_jobs.front());
    _jobs.pop_front();
    if (_jobs.empty()) {
        _batchSize = 0;
        _scheduler->unscheduleUpdate(this);
    } else {
        decodeNext();
    }
    finish(job, std::move(file));
    if (job.progress) job.progress(getProgress());   // last: it may purge all this
}

/// Sheets, and the records of JSON, are not noted under their file here: they stay when that is removed.
void DataReaderHelper::finish(const Job& job, ArmatureFile file)
{
    auto* manager = ArmatureDataManager::getInstance();
    if (file.needsOtherArmatures) file = decode(job.content, job.path, &manager->getArmatureDatas());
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
