#pragma once
#include <string>

namespace tarnwick
{

/// A console's storage for saves: texts with short names.
class ISaveController
{
public:
    /// Releases the console's storage.
    virtual ~ISaveController() = default;
    virtual void SaveDataContainer(const std::string& json, const std::string& saveSubName) = 0;
    /// Returns an empty text if nothing is stored.
    virtual std::string LoadDataContainer(const std::string& saveSubName) = 0;
};

/// Used where there is no console storage. Each text is a file in the save folder.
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
