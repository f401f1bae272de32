#include "level/document/LevelEditorLevelData.h"
#include "engine/base/Memory.h"
#include "engine/world/App.h"
#include "level/document/LevelReader.h"

namespace tarnwick
{

void LevelEditorDifficultyData::Describe(TypeOf<LevelEditorDifficultyData>& type)
{
    type.Field("DifficultyTier", &LevelEditorDifficultyData::DifficultyTier);
    type.Field("EnemiesInLevel", &LevelEditorDifficultyData::EnemiesInLevel);
    type.Field("SavedVersionNumber", &LevelEditorDifficultyData::SavedVersionNumber);
    type.Field("BeatenVersionNumber", &LevelEditorDifficultyData::BeatenVersionNumber);
}

int LevelEditorDifficultyData::GetTotalCount() const
{
    int total = 0;
    for (const EnemyCount& enemies : EnemiesInLevel)
        total += enemies.Count;
    return total;
}

void LevelEditorDifficultyData::AddEnemyToCount(EnemyType enemyType, bool hasArmor)
{
    auto found = std::ranges::find(EnemiesInLevel, enemyType, &EnemyCount::EnemyType);
    EnemyCount& enemies = found == EnemiesInLevel.end() ? EnemiesInLevel.emplace_back() : *found;
    enemies.EnemyType = enemyType;
    ++enemies.Count;
    enemies.CountWithArmor += hasArmor;
}

void LevelEditorLevelData::Describe(TypeOf<LevelEditorLevelData>& type)
{
    using Self = LevelEditorLevelData;
    type.Field("RootLevelObject", &Self::RootLevelObject);
    type.Field("DifficultyConfigurations", &Self::DifficultyConfigurations);
    type.Field("Sections", &Self::Sections);
    type.Field("WorkshopUploadID", &Self::WorkshopUploadID);
    type.Field("Title", &Self::Title);
    type.Field("Description", &Self::Description);
    type.Field("AuthorName", &Self::AuthorName);
    type.Field("DialogueTag", &Self::DialogueTag);
    type.Field("ExportedByVersion", &Self::ExportedByVersion);
    type.Field("ArenaIsHidden", &Self::ArenaIsHidden);
    type.Field("LevelType", &Self::LevelType);
    type.AfterReading(&Self::checkRead);
}

void LevelEditorLevelData::Amounts::Count(const LevelObjectEntry* entry, int number)
{
    Objects += number;
    if (!entry)
        return;
    BesideScenery += entry->IsScenery() ? 0 : number;
    Moving += entry->GetParentFolderPath() == "LevelObjects/Moving" ? number : 0;
    Enemies += entry->IsEnemy() ? number : 0;
}

const LevelEditorLevelData::Limit* LevelEditorLevelData::Amounts::Exceeded() const
{
    static constexpr std::pair<int Amounts::*, Limit> limits[] = {
        {&Amounts::Objects, {MostObjects, "objects", "editorMostObjects"}},
        {&Amounts::Enemies, {MostEnemies, "enemies", "editorMostEnemies"}},
        {&Amounts::Moving, {MostMoving, "platforms, elevators and doors", "editorMostMoving"}},
        {&Amounts::BesideScenery,
         {MostBesideScenery, "objects that are not blocks or props", "editorMostBesideScenery"}}};
    for (const auto& [count, limit] : limits)
        if (std::cmp_greater(this->*count, limit.Most))
            return &limit;
    return nullptr;
}

std::string LevelEditorLevelData::Amounts::Excess() const
{
    const Limit* limit = Exceeded();
    return limit ? "more than " + std::to_string(limit->Most) + " " + limit->What : "";
}

void LevelEditorLevelData::checkRead()
{
    Sections.clear();
    Amounts amounts;
    if (RootLevelObject)
        for (const LevelEditorLevelObject& node : RootLevelObject->Children)
            amounts.Count(node.LevelObjectEntry.get());
    if (const std::string excess = amounts.Excess(); !excess.empty())
        throw std::invalid_argument("it has " + excess);
    if (DifficultyConfigurations.size() > MostDifficulties)
        throw std::invalid_argument("it has more than " + std::to_string(MostDifficulties) + " difficulties");
    constexpr int mostEnemies = 2 * MostEnemies; // each with a rider
    for (const LevelEditorDifficultyData& difficulty : DifficultyConfigurations)
        for (const EnemyCount& enemies : difficulty.EnemiesInLevel)
            if (difficulty.EnemiesInLevel.size() > mostEnemies || std::min(enemies.Count, enemies.CountWithArmor) < 0 ||
                std::max(enemies.Count, enemies.CountWithArmor) > mostEnemies)
                throw std::invalid_argument("its numbers of enemies are not possible");
}

std::shared_ptr<LevelEditorLevelData> LevelEditorLevelData::FromJson(std::string_view text, const std::string& source)
{
    try
    {
        LevelReader reader(text, source);
        while (!reader.IsDone())
            reader.Advance();
        return reader.Level();
    }
    catch (const DataError& error)
    {
        TheLog().Warning(std::string("A level cannot be read: ") + error.what());
        return nullptr;
    }
}

std::shared_ptr<LevelEditorLevelData> LevelEditorLevelData::LoadBuiltIn(const std::string& name)
{
    const std::optional<std::string> text = App::Current().Resources.Text(std::string(BuiltInFolder) + name, ".json");
    return text ? FromJson(*text, name) : nullptr;
}

std::string LevelEditorLevelData::ToJson() const
{
    Types& types = App::Current().Types;
    if (!RootLevelObject || RootLevelObject->Children.empty())
        return WriteRecord(types, *this);
    // Writes the objects one at a time. All at once, thousands of them would take far more memory than their text, and
    // twice the time.
    LevelEditorLevelData rest = *this;
    std::vector<LevelEditorLevelObject>().swap(rest.RootLevelObject->Children); // frees them before the text grows
    std::string text = WriteRecord(types, rest);
    constexpr std::string_view emptyList = "\"$values\":[]";
    const size_t list = text.find(emptyList, text.find("\"Children\":")) + emptyList.size() - 1;
    const std::string end = text.substr(list);
    text.resize(list);
    const std::vector<LevelEditorLevelObject>& objects = RootLevelObject->Children;
    for (size_t i = 0; i < objects.size(); ++i)
    {
        if (i == objects.size() / 16) // reserves enough for the rest, because a text that grows exists twice
        {
            const size_t whole = text.size() * 20;
            if (whole > LargeLevelText)
                ReturnFreedMemory();
            text.reserve(whole);
        }
        text += (i == 0 ? "" : ",") + WriteRecord(types, objects[i]);
    }
    text += end;
    return text;
}

} // namespace tarnwick
