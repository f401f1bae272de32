#pragma once
#include "ai/EnemyType.h"
#include "core/foundation/Singleton.h"
#include "core/settings/DifficultyTier.h"
#include "core/util/SubstringReplacementsSet.h"
#include "engine/world/Resources.h"

namespace tarnwick
{

class Character;
class CharacterModel;
struct LevelEditorDifficultyData;

/// The template for one type of robot. Templates are stored as paths, because loading them takes long and most games
/// need only a few.
struct EnemyConfiguration
{
    tarnwick::EnemyType EnemyType = tarnwick::EnemyType::None;
    std::string EnemyTemplate;
    /// Used instead in a session with other peers, if EntityTemplateTable has no id for the template above.
    std::string EnemyTemplateForPeers;

    static void Describe(TypeOf<EnemyConfiguration>& type);
};

/// Creates all robots except the player's own, and holds templates for parts that all types of robots use.
///
/// A new robot belongs to the current level. In a game, it is an entity that the server controls. In the editor and on
/// the title screen, it is a plain object. It is configured as in its template: the caller sets the team and the
/// armour, and decides when the AI wakes up (see AIManager).
///
/// The first robot of a type takes longer, because its template has to be loaded. A level loads the templates of its
/// enemies before it begins. Code that creates other robots during a fight should request them in advance.
class EnemyFactory : public Singleton<EnemyFactory>
{
public:
    std::vector<EnemyConfiguration> Enemies;
    /// The trigger volumes of kicking limbs.
    Ref<Object> KickTriggerProbeTemplate, ShieldKickTriggerProbeTemplate, TailKickTriggerProbeTemplate,
        AnalysisBotBodyKickProbeTemplate;
    /// A trigger volume for feet that break whatever they land on.
    Ref<Object> ShatterFootProbeTemplate;
    /// Clears a path for the player through loose pieces.
    Ref<Object> GarbagePusher;
    /// Corrects names that viewers misspell.
    SubstringReplacementsSet EnemyNameReplacements;

    static void Describe(TypeOf<EnemyFactory>& type);
    void OnFrame() override;

    // Levels and viewers may request a type that has no row in the table. These then log a warning and return null.
    Object* SpawnEnemy(EnemyType enemyType, const Vector3& spawnPosition, const Vector3& lookAtPoint);
    Object* SpawnEnemy(const Object& enemyTemplate, const Vector3& spawnPosition, const Vector3& lookAtPoint);
    Object* SpawnEnemyWithRotation(EnemyType enemyType, const Vector3& spawnPosition, const Vector3& spawnRotation,
                                   const CharacterModel* characterModelOverride = nullptr);
    Object* SpawnEnemyWithRotation(const Object& enemyTemplate, const Vector3& spawnPosition,
                                   const Vector3& spawnRotation,
                                   const CharacterModel* characterModelOverride = nullptr);

    /// Loads the templates of these types in the background, a few per frame.
    void ReadInBackground(const std::vector<EnemyType>& enemyTypes);
    /// The same for all types, because viewers may request any of them.
    void ReadAllInBackground();
    bool IsReadingInBackground() const { return !_toRead.IsEmpty(); }

    // Null if there is none.
    const EnemyConfiguration* GetEnemyConfiguration(EnemyType enemyType) const;
    Character* GetEnemyTemplate(EnemyType enemyType) const;
    /// What the enemies of a level would cost if viewers had to pay for them.
    int GetTotalPointCost(const LevelEditorDifficultyData& difficultyData) const;

    // For viewers. Ids are not case-sensitive.
    static bool enemyIsTwitchSpawnable(const Character* enemyCharacter);
    /// In the order of the table.
    std::vector<Character*> GetTwitchSpawnableEnemies() const;
    Character* GetEnemyTemplateFromSpawnID(const std::string& spawnID);
    /// The same, but also tries to correct a misspelt id.
    Character* GetEnemyTemplateFromCorrectedSpawnID(const std::string& spawnID);
    /// Logs a warning and returns null if no enemy may appear by itself in this tier.
    Character* GetRandomEnemyTemplateForTier(DifficultyTier difficultyTier) const;
    /// The ids of all enemies that cost points, sorted.
    std::vector<std::string> GetAllTwitchSpawnIDs() const;
    /// The price list, split into chat messages.
    std::vector<std::string> GetEnemySpawnCostString(int maxChars) const;

private:
    const Object* templateToSpawn(EnemyType enemyType) const;
    /// Returns a template that all peers can create. A template without an id in EntityTemplateTable can only be used
    /// in single player.
    const Object& knownToPeers(const Object& enemyTemplate) const;
    std::optional<std::map<std::string, Ref<Character>>> _enemyCharactersBySpawnID;
    TemplateQueue _toRead;
};

} // namespace tarnwick
