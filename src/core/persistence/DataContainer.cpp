#include "core/persistence/DataContainer.h"
#include <algorithm>

namespace tarnwick
{

namespace
{
using Property = DataContainer::Property;

const std::vector<Property>& propertiesOfSaves()
{
    static const std::vector<Property> all = {
        {"TwitchData", {"TwitchData"}},
        {"SettingsData", {"SettingsData"}},
        {"MultiPlayerCustomGameSettings", {"Multiplayer1v1CustomGameSettings"}},
        {"CoopCustomGameSettings", {"CoopCustomGameSettings"}},
        {"MetaGameData", {"MetagameData"}},
        {"SequencePlayCount", {"SequencePlayCounts"}},
        {"ChallengeData", {"ChallengeData"}},
        {"ChallengeEditorData", {"LevelEditorData/ChallengeEditorData"}},
        {"EditorConfigData", {"LevelEditorData/LevelEditorData"}},
        {"GameDatas", {"StoryModeData", "EndlessModeData", "TwitchModeData", "ChallengeData"}, true},
        {"HighScoreDatas", {"EndlessHighScores", "TwitchHighScores", "ChallengeHighScores"}, true},
        {"TwitchBets", {"KillerBets", "TierBets"}, true},
        {"WatcherInfo", {"TwitchWatcherData"}},
        {"GameplayAchievementsData", {"GameplayAchievementsData"}}};
    return all;
}

const std::vector<Property>& propertiesOfLevels()
{
    static const std::vector<Property> all = {{"LevelEditorLevelDatas", {""}, true}};
    return all;
}
} // namespace

SaveDataContainer::SaveDataContainer() : DataContainer(propertiesOfSaves(), RecordStyle::Plain) {}

LevelDataContainer::LevelDataContainer() : DataContainer(propertiesOfLevels(), RecordStyle::Tagged) {}

DataContainer::DataContainer(std::span<const Property> properties, RecordStyle style)
    : Style(style), _properties(properties), _records(Node::MakeRecord())
{
    for (const Property& property : properties)
        _records.Add(std::string(property.Name), property.HoldsMany ? Node::MakeRecord() : Node());
}

const DataContainer::Property* DataContainer::propertyOf(std::string_view dataName) const
{
    // The data name of a challenge's run starts with the name of the record of all challenges, so look for an exact
    // match first.
    const auto isNamed = [&](const Property& property) { return property.DataNames.front() == dataName; };
    const auto isAmong = [&](const Property& property)
    {
        return property.HoldsMany && std::ranges::any_of(property.DataNames, [&](std::string_view beginning)
                                                         { return dataName.starts_with(beginning); });
    };
    auto found = std::ranges::find_if(_properties, isNamed);
    if (found == _properties.end())
        found = std::ranges::find_if(_properties, isAmong);
    return found == _properties.end() ? nullptr : &*found;
}

const Node* DataContainer::Find(std::string_view dataName) const
{
    const Property* property = propertyOf(dataName);
    const Node* found = property ? _records.Find(property->Name) : nullptr;
    if (found && property->HoldsMany)
        found = found->Find(dataName);
    return found && !found->IsNone() ? found : nullptr;
}

void DataContainer::Set(std::string_view dataName, Node record)
{
    const Property* property = propertyOf(dataName);
    if (!property)
        throw std::invalid_argument("the save data of consoles has no place for '" + std::string(dataName) + "'");
    Node& place = *_records.Find(property->Name);
    if (!property->HoldsMany)
        place = std::move(record);
    else if (Node* before = place.Find(dataName))
        *before = std::move(record);
    else
        place.Add(std::string(dataName), std::move(record));
    IsChanged = true;
}

void DataContainer::ReadJson(const std::string& json)
{
    Node all = ParseJson(json);
    const auto fits = [&](const Property& property)
    {
        const Node* records = all.Find(property.Name);
        return !records || !property.HoldsMany || records->Is(Node::Kind::Record);
    };
    if (!all.Is(Node::Kind::Record) || !std::ranges::all_of(_properties, fits))
        throw DataError({}, all.Line, "the save data is not valid");
    for (const Property& property : _properties)
        if (Node* records = all.Find(property.Name))
            *_records.Find(property.Name) = std::move(*records);
}

} // namespace tarnwick
