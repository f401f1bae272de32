#include "core/persistence/SaveController.h"
#include "core/persistence/SaveFolder.h"
#include "engine/base/Files.h"

namespace tarnwick
{

std::string FileSaveController::fileOf(const std::string& saveSubName) const
{
    return _folder + "/" + (saveSubName.empty() ? "saveData" : saveSubName) + ".json";
}

void FileSaveController::SaveDataContainer(const std::string& json, const std::string& saveSubName)
{
    // If the disk is full, the text stays in Unwritten and is written later.
    const std::string path = fileOf(saveSubName);
    SaveFolder::Get().Unwritten[path] = {json, true};
    SaveFolder::Get().TryToWrite(path);
}

std::string FileSaveController::LoadDataContainer(const std::string& saveSubName)
{
    const std::string path = fileOf(saveSubName);
    return Files::FileExists(path) ? Files::ReadText(path) : std::string();
}

} // namespace tarnwick
