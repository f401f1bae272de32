#pragma once
#include <string>

namespace tarnwick
{

/// What a console offers for saves: texts by short names.
class ISaveController
{
public:
    /// Lets go of the console's storage.
    virtual ~ISaveController() = default;
    virtual void SaveDataContainer(const std::string& json, const std::string& saveSubName) = 0;
    /// Empty where nothing is stored.
    virtual std::string LoadDataContainer(const std::string& saveSubName) = 0;
};

/// Where there is no console's storage, the texts are files of the save folder.
class FileSaveController : public ISaveController
{
public:
    explicit FileSaveController(std::string folder) : _folder(std::move(folder)) {}

    void SaveDataContainer(const std::string& json, const std::string& saveSubName) override;
    std::string LoadDataContainer(const std::string& saveSubName) override;

private:
    std::string fileOf(const std::string& saveSubName) const;

    std::string _folder;
};

} // namespace tarnwick
