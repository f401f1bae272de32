#include "editor/challenges/ExportedChallenge.h"
#include "engine/base/Files.h"
#include "engine/base/Guid.h"
#include "engine/world/App.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

namespace
{
/// A symbolic link could lead anywhere, and reading from a device or a pipe might never end.
void expectPlainFile(const std::string& path)
{
    std::error_code error;
    if (!std::filesystem::is_regular_file(std::filesystem::symlink_status(path, error)))
        throw std::runtime_error(path + " is not a file");
    if (std::filesystem::file_size(path, error) > ParseLimits().Characters)
        throw std::runtime_error(path + " is too large");
}

template <class T>
T readFile(const std::string& path)
{
    expectPlainFile(path);
    T record;
    ReadRecord(App::Current().Types, Files::ReadText(path), record, {}, path);
    return record;
}

bool isKnown(const UpgradeTypeAndLevel& upgrade)
{
    return upgrade.Level >= 1 && upgrade.Level <= ExportedChallengeData::MostRepetitions &&
           std::ranges::any_of(UpgradeManager::Instance()->UpgradeDescriptions, [&](const UpgradeDescription* one)
                               { return one && UpgradeManager::UpgradesMatch(upgrade, *one); });
}

std::string headerOf(const std::string& folder) { return folder + "/ExportedChallengeData.json"; }
} // namespace

void ExportedChallengeData::Describe(TypeOf<ExportedChallengeData>& type)
{
    using Self = ExportedChallengeData;
    type.Field("Title", &Self::Title);
    type.Field("Description", &Self::Description);
    type.Field("NumLevels", &Self::NumLevels);
    type.Field("ExportedByVersion", &Self::ExportedByVersion);
    type.Field("DisabledUpgrades", &Self::DisabledUpgrades);
    type.Field("RemovedFromStartUpgrades", &Self::RemovedFromStartUpgrades);
    type.Field("AdditionalStartUpgrades", &Self::AdditionalStartUpgrades);
    type.Field("NumMindTransfers", &Self::NumMindTransfers);
    type.Field("GameplayModifiers", &Self::GameplayModifiers);
}

std::string ExportedChallengeData::NewFolder()
{
    return Folders::Of("tarnwick", {}).Cache + "/ExportedChallenge-" + NewGuid() + "/";
}

std::string ExportedChallengeData::PathOfLevel(const std::string& folder, int number)
{
    return folder + "/level" + std::to_string(number) + ".json";
}

void ExportedChallengeData::Write(const std::string& folder) const
{
    Files::WriteText(headerOf(folder), WriteRecord(App::Current().Types, *this));
}

ExportedChallengeData ExportedChallengeData::Read(const std::string& folder)
{
    return readFile<ExportedChallengeData>(headerOf(folder));
}

void ExportedChallengeData::Check(const std::string& folder) const
{
    const auto fail = [&](const std::string& what) { throw std::runtime_error(headerOf(folder) + ": " + what); };
    if (NumLevels < 1 || NumLevels > MostLevels)
        fail("it cannot have " + std::to_string(NumLevels) + " levels");
    if (NumMindTransfers < 0 || NumMindTransfers > MostRepetitions)
        fail("it cannot have " + std::to_string(NumMindTransfers) + " mind transfers");
    for (const auto* upgrades : {&DisabledUpgrades, &RemovedFromStartUpgrades, &AdditionalStartUpgrades})
        for (const UpgradeTypeAndLevel& upgrade : *upgrades)
            if (!isKnown(upgrade))
                fail("there is no upgrade " + EnumName(upgrade.UpgradeType) + " " + std::to_string(upgrade.Level));
    for (const GameplayModifierType modifier : GameplayModifiers.value_or(std::vector<GameplayModifierType>()))
        if (modifier <= GameplayModifierType::None || modifier > GameplayModifierType::TimeAttack)
            fail("there is no modifier " + EnumName(modifier));
    for (int number = 0; number < NumLevels; ++number)
        ExportedChallengeLevel::Read(PathOfLevel(folder, number));
}

void ExportedChallengeLevel::Describe(TypeOf<ExportedChallengeLevel>& type)
{
    type.Field("LevelData", &ExportedChallengeLevel::LevelData);
    type.Field("DifficultyIndex", &ExportedChallengeLevel::DifficultyIndex);
}

void ExportedChallengeLevel::Write(const std::string& path) const
{
    Files::WriteText(path, WriteRecord(App::Current().Types, *this));
}

ExportedChallengeLevel ExportedChallengeLevel::Read(const std::string& path)
{
    auto level = readFile<ExportedChallengeLevel>(path);
    if (level.DifficultyIndex < 0 || level.DifficultyIndex >= std::ssize(level.LevelData.DifficultyConfigurations))
        throw std::runtime_error(path + ": there is no difficulty " + std::to_string(level.DifficultyIndex));
    const auto index = static_cast<size_t>(level.DifficultyIndex);
    if (level.LevelData.DifficultyConfigurations[index].EnemiesInLevel.empty())
        throw std::runtime_error(path + ": it has no enemies");
    return level;
}

} // namespace tarnwick
