/*
 * Turns enemy types into robots in the world, and answers questions about the kinds of enemy
 * listed in a table of template paths. Calls that take a type first look up its template, calls
 * that take a point to look at first work out a rotation, and all of them end in the last overload
 * of SpawnEnemyWithRotation. Background reading only queues paths, which the per-frame call then
 * works through. The functions for viewers start from one filtered list of templates. The lookup
 * by id is built from that list once, at the first request, so the table must be complete by then.
 */
#include "ai/EnemyFactory.h"
#include "core/util/ShuffleUtils.h"
#include "editor/LevelEditorScreenshotManager.h"
#include "engine/base/Text.h"
#include "engine/session/Session.h"
#include "flow/EnemyCount.h"
#include "flow/GameModeManager.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "level/document/LevelEditorLevelData.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

namespace
{
constexpr double readingSecondsPerFrame = 0.004;

Object* templateOf(const std::string& path) { return App::Current().Resources.Template(path); }

Character* characterOfRow(const EnemyConfiguration* row)
{
    return row ? App::Current().Resources.Template<Character>(row->EnemyTemplate) : nullptr;
}
} // namespace

void EnemyConfiguration::Describe(TypeOf<EnemyConfiguration>& type)
{
    type.Field("EnemyType", &EnemyConfiguration::EnemyType);
    type.Field("EnemyTemplate", &EnemyConfiguration::EnemyTemplate);
    type.Field("EnemyTemplateForPeers", &EnemyConfiguration::EnemyTemplateForPeers);
}

void EnemyFactory::Describe(TypeOf<EnemyFactory>& type)
{
    type.Field("Enemies", &EnemyFactory::Enemies);
    type.Field("KickTriggerProbeTemplate", &EnemyFactory::KickTriggerProbeTemplate);
    type.Field("ShieldKickTriggerProbeTemplate", &EnemyFactory::ShieldKickTriggerProbeTemplate);
    type.Field("TailKickTriggerProbeTemplate", &EnemyFactory::TailKickTriggerProbeTemplate);
    type.Field("AnalysisBotBodyKickProbeTemplate", &EnemyFactory::AnalysisBotBodyKickProbeTemplate);
    type.Field("ShatterFootProbeTemplate", &EnemyFactory::ShatterFootProbeTemplate);
    type.Field("GarbagePusher", &EnemyFactory::GarbagePusher);
    type.Field("EnemyNameReplacements", &EnemyFactory::EnemyNameReplacements);
}

// --- Spawning ---

const Object* EnemyFactory::templateToSpawn(EnemyType enemyType) const
{
    const EnemyConfiguration* row = GetEnemyConfiguration(enemyType);
    if (const Object* found = row ? templateOf(row->EnemyTemplate) : nullptr)
        return found;
    // Reached both when the type has no row and when the path in its row yields no template.
    TheLog().Warning(Format("There is no template for enemies of type {0}.", static_cast<int>(enemyType)));
    return nullptr;
}

const Object& EnemyFactory::knownToPeers(const Object& enemyTemplate) const
{
    const Entity* entity = enemyTemplate.Find<Entity>();
    // An id of 0 counts as having none. Only an entity without an id, in a session that is not
    // single player, needs a substitute.
    if (TheSession().IsSinglePlayer() || !entity || entity->TemplateId != 0)
        return enemyTemplate;
    const Character* robot = enemyTemplate.Find<Character>();
    const EnemyConfiguration* row = robot ? GetEnemyConfiguration(robot->CharacterType) : nullptr;
    const Object* substitute = row ? templateOf(row->EnemyTemplateForPeers) : nullptr;
    // Without a robot, a row or a usable second path, the caller gets its own template back, so
    // the result is always a valid reference.
    return substitute ? *substitute : enemyTemplate;
}

Object* EnemyFactory::SpawnEnemy(EnemyType enemyType, const Vector3& spawnPosition, const Vector3& lookAtPoint)
{
    const Object* enemyTemplate = templateToSpawn(enemyType);
    return enemyTemplate ? SpawnEnemy(*enemyTemplate, spawnPosition, lookAtPoint) : nullptr;
}

Object* EnemyFactory::SpawnEnemy(const Object& enemyTemplate, const Vector3& spawnPosition, const Vector3& lookAtPoint)
{
    // Only the yaw towards the point is used. A robot that is to look at something far above or
    // below it still starts upright.
    return SpawnEnemyWithRotation(enemyTemplate, spawnPosition, {0, YawOf(lookAtPoint - spawnPosition), 0});
}

Object* EnemyFactory::SpawnEnemyWithRotation(EnemyType enemyType, const Vector3& spawnPosition,
                                             const Vector3& spawnRotation, const CharacterModel* characterModelOverride)
{
    const Object* enemyTemplate = templateToSpawn(enemyType);
    return enemyTemplate ? SpawnEnemyWithRotation(*enemyTemplate, spawnPosition, spawnRotation, characterModelOverride)
                         : nullptr;
}

Object* EnemyFactory::SpawnEnemyWithRotation(const Object& enemyTemplate, const Vector3& spawnPosition,
                                             const Vector3& spawnRotation, const CharacterModel* characterModelOverride)
{
    const bool isEdited = GameModeManager::IsInLevelEditor(), isOnTitleScreen = GameModeManager::IsOnTitleScreen();
    const Placement placement(spawnPosition, Quaternion::FromEuler(spawnRotation), LevelSpecificWorldRoot::Root());
    // A null entity stands for a plain object from here on. The editor, the title screen and
    // screenshots take this path, and the session is then not asked to create anything.
    Entity* entity = isEdited || isOnTitleScreen || LevelEditorScreenshotManager::IsTakingScreenshots()
                         ? nullptr
                         : &TheSession().Instantiate(knownToPeers(enemyTemplate), placement);
    // The plain object is made from the template that was passed in, never from the substitute for
    // peers.
    Object& enemy = entity ? entity->Self() : App::Current().World.Instantiate(enemyTemplate, placement);

    if (Character* character = enemy.Find<Character>())
    {
        character->SetSpawnPosition(spawnPosition);
        // The order of the tests matters: the state is fetched only for a robot that is not
        // detached.
        if (TheSession().IsServer() && !character->IsDetached())
            character->State()->IsAIControlled = true;
    }
    if (entity)
        entity->TakeControl();
    if (FirstPersonMover* robot = enemy.Find<FirstPersonMover>())
    {
        // In the editor a robot stays exactly where it was placed, even below the ground.
        if (!isEdited)
            robot->PushUpIfUnderGround();
        if (isOnTitleScreen)
            robot->PushDownIfAboveGround();
        // The model is created last, after the height has been corrected. An override replaces the
        // model only; everything else still comes from the robot's template.
        robot->CreateCharacterModel(characterModelOverride ? *characterModelOverride : *robot->CharacterModelTemplate);
    }
    return &enemy;
}

// --- The table ---

void EnemyFactory::ReadInBackground(const std::vector<EnemyType>& enemyTypes)
{
    // Types without a row are skipped without a warning, unlike when spawning.
    for (const EnemyType enemyType : enemyTypes)
        if (const EnemyConfiguration* row = GetEnemyConfiguration(enemyType))
            _toRead.Add(row->EnemyTemplate);
}

void EnemyFactory::ReadAllInBackground()
{
    for (const EnemyConfiguration& row : Enemies)
        _toRead.Add(row.EnemyTemplate);
}

void EnemyFactory::OnFrame()
{
    if (!_toRead.IsEmpty())
        _toRead.Advance(App::Current(), readingSecondsPerFrame);
}

const EnemyConfiguration* EnemyFactory::GetEnemyConfiguration(EnemyType enemyType) const
{
    // If a type has several rows, the first one wins. The result points into the table itself, so
    // it must not be kept across changes to the table.
    const auto row = std::ranges::find(Enemies, enemyType, &EnemyConfiguration::EnemyType);
    return row == Enemies.end() ? nullptr : &*row;
}

Character* EnemyFactory::GetEnemyTemplate(EnemyType enemyType) const
{
    return characterOfRow(GetEnemyConfiguration(enemyType));
}

int EnemyFactory::GetTotalPointCost(const LevelEditorDifficultyData& difficultyData) const
{
    // The counts come from a file and may have any value.
    double total = 0;
    for (const EnemyCount& enemies : difficultyData.EnemiesInLevel)
        if (const Character* kind = GetEnemyTemplate(enemies.EnemyType))
            total += kind->SpawnCost * (static_cast<double>(enemies.Count) + enemies.CountWithArmor);
    // The clamp has to come before the cast, because converting a double that does not fit into an
    // int is undefined behaviour.
    return static_cast<int>(std::clamp<double>(total, INT32_MIN, INT32_MAX));
}

// --- For viewers ---

bool EnemyFactory::enemyIsTwitchSpawnable(const Character* enemyCharacter)
{
    // A cost of -1 excludes a kind, while a cost of 0 keeps it. Free kinds can therefore be
    // requested, although GetAllTwitchSpawnIDs leaves them out.
    return enemyCharacter && !enemyCharacter->SpawnID.empty() && enemyCharacter->SpawnCost != -1;
}

std::vector<Character*> EnemyFactory::GetTwitchSpawnableEnemies() const
{
    std::vector<Character*> all;
    for (const EnemyConfiguration& row : Enemies)
        if (Character* kind = characterOfRow(&row); enemyIsTwitchSpawnable(kind))
            all.push_back(kind);
    return all;
}

Character* EnemyFactory::GetEnemyTemplateFromSpawnID(const std::string& spawnID)
{
    if (!_enemyCharactersBySpawnID)
    {
        auto& byID = _enemyCharactersBySpawnID.emplace();
        // Ids are stored in lower case, matching the lookup below. If two kinds share an id apart
        // from case, the later row replaces the earlier one.
        for (Character* kind : GetTwitchSpawnableEnemies())
            byID[LowerCase(kind->SpawnID)] = kind;
    }
    const auto found = _enemyCharactersBySpawnID->find(LowerCase(spawnID));
    return found == _enemyCharactersBySpawnID->end() ? nullptr : found->second.Get();
}

Character* EnemyFactory::GetEnemyTemplateFromCorrectedSpawnID(const std::string& spawnID)
{
    if (Trim(spawnID).empty())
        return nullptr;
    // The id is tried unchanged first, so that a replacement cannot spoil one that is already
    // right.
    if (Character* kind = GetEnemyTemplateFromSpawnID(spawnID))
        return kind;
    return GetEnemyTemplateFromSpawnID(EnemyNameReplacements.ReplaceFirstCached(LowerCase(spawnID)));
}

Character* EnemyFactory::GetRandomEnemyTemplateForTier(DifficultyTier difficultyTier) const
{
    std::vector<Character*> candidates = GetTwitchSpawnableEnemies();
    // Both limits are inclusive: a kind with the same minimum and maximum tier is a candidate in
    // exactly that tier.
    std::erase_if(
        candidates, [&](const Character* kind)
        { return difficultyTier < kind->MinTwitchAutoSpawnTier || difficultyTier > kind->MaxTwitchAutoSpawnTier; });
    if (!candidates.empty())
        return ShuffleUtils::PickRandom(candidates);
    TheLog().Warning(Format("No kind of enemy can appear on its own in tier {0}.", static_cast<int>(difficultyTier)));
    return nullptr;
}

std::vector<std::string> EnemyFactory::GetAllTwitchSpawnIDs() const
{
    std::vector<std::string> ids;
    for (const Character* kind : GetTwitchSpawnableEnemies())
        if (kind->SpawnCost > 0)
            ids.push_back(kind->SpawnID);
    std::ranges::sort(ids, [](const std::string& a, const std::string& b) { return CompareNames(a, b) < 0; });
    return ids;
}

std::vector<std::string> EnemyFactory::GetEnemySpawnCostString(int maxChars) const
{
    std::vector<std::string> messages{"Enemies:"};
    const char* before = " ";
    for (const Character* kind : GetTwitchSpawnableEnemies())
    {
        const std::string item = Format("{0} ({1})", LowerCase(kind->SpawnID), kind->SpawnCost);
        // The 2 is the length of the longer separator. "Enemies:" has 8 characters, so an item of
        // 7 needs a limit of at least 17, although the first item follows a single space and
        // yields only 16. Items are never split, so one that is too long by itself still goes into
        // a new message whole.
        if (static_cast<int>(messages.back().size() + 2 + item.size()) > maxChars)
        {
            messages.push_back("Enemies (continued):");
            before = " ";
        }
        // The exchange returns the current separator and leaves a comma for the next item, so only
        // the first item after a heading follows a plain space.
        messages.back() += std::exchange(before, ", ") + item;
    }
    return messages;
}

} // namespace tarnwick
