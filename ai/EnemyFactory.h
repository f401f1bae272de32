#pragma once
#include "ai/EnemyType.h"
#include "core/foundation/Singleton.h"
#include "core/settings/DifficultyTier.h"
#include "core/util/SubstringReplacementsSet.h"

namespace tarnwick
{

class Character;
class CharacterModel;
struct LevelEditorDifficultyData;

/// Which template a kind of robot is made of. Templates are named by their paths: they take long to read, and most
/// games need few of them.
struct EnemyConfiguration
{
    tarnwick::EnemyType EnemyType = tarnwick::EnemyType::None;
    std::string EnemyTemplate;
    /// Comes in its place where there are other peers, if the table of ids has no number for it.
    std::string EnemyTemplateForPeers;

    static void Describe(TypeOf<EnemyConfiguration>& type);
};

/// Makes every robot but the player's own, and has the templates of what robots of all kinds carry.
///
/// A new robot belongs to the present level. In a game it is an entity that the server drives; in the editor and on the
/// title screen a plain object. It is as its template says: team, armour and the waking of its AI (see AIManager) are
/// for the caller.
///
/// The first robot of a kind takes longer, because its template is read. A level reads those of its enemies before it
/// begins; who makes others in a fight asks for them earlier.
class EnemyFactory : public Singleton<EnemyFactory>
{
public:
    std::vector<EnemyConfiguration> Enemies;
    /// The volumes that limbs kick with.
    Ref<Object> KickTriggerProbeTemplate, ShieldKickTriggerProbeTemplate, TailKickTriggerProbeTemplate,
        AnalysisBotBodyKickProbeTemplate;
    /// A hit volume for feet that break what they land on.
    Ref<Object> ShatterFootProbeTemplate;
    /// Clears a way for the player through what lies about.
    Ref<Object> GarbagePusher;
    /// For what viewers misspell.
    SubstringReplacementsSet EnemyNameReplacements;

    static void Describe(TypeOf<EnemyFactory>& type);
    void OnFrame() override;

    // Levels and viewers may name a kind that has no row: then there is a warning, and null.
    Object* SpawnEnemy(EnemyType enemyType, const Vector3& spawnPosition, const Vector3& lookAtPoint);
    Object* SpawnEnemy(const Object& enemyTemplate, const Vector3& spawnPosition, const Vector3& lookAtPoint);
    Object* SpawnEnemyWithRotation(EnemyType enemyType, const Vector3& spawnPosition, const Vector3& spawnRotation,
                                   const CharacterModel* characterModelOverride = nullptr);
    Object* SpawnEnemyWithRotation(const Object& enemyTemplate, const Vector3& spawnPosition,
                                   const Vector3& spawnRotation,
                                   const CharacterModel* characterModelOverride = nullptr);

    /// Reads the templates of these kinds, a few in each frame.
    void ReadInBackground(const std::vector<EnemyType>& enemyTypes);
    /// The same for all kinds, since viewers may ask for any.
    void ReadAllInBackground();
    bool IsReadingInBackground() const { return !_toRead.empty(); }

    // Null where there is none.
    const EnemyConfiguration* GetEnemyConfiguration(EnemyType enemyType) const;
    Character* GetEnemyTemplate(EnemyType enemyType) const;
    /// What the enemies of a level would cost viewers.
    int GetTotalPointCost(const LevelEditorDifficultyData& difficultyData) const;

    // For viewers. Letter case does not count in ids.
    static bool enemyIsTwitchSpawnable(const Character* enemyCharacter);
    /// In the order of the table.
    std::vector<Character*> GetTwitchSpawnableEnemies() const;
    Character* GetEnemyTemplateFromSpawnID(const std::string& spawnID);
    /// The same, with a second try for a misspelt one.
    Character* GetEnemyTemplateFromCorrectedSpawnID(const std::string& spawnID);
    /// Null, and a warning, for a tier in which none may come.
    Character* GetRandomEnemyTemplateForTier(DifficultyTier difficultyTier) const;
    /// Of those that cost something, sorted.
    std::vector<std::string> GetAllTwitchSpawnIDs() const;
    /// The price list, as messages for a chat.
    std::vector<std::string> GetEnemySpawnCostString(int maxChars) const;

private:
    const Object* templateToSpawn(EnemyType enemyType) const;
    /// What all peers can make. A template without a number in EntityTemplateTable is for the player's own game.
    const Object& knownToPeers(const Object& enemyTemplate) const;
    std::optional<std::map<std::string, Ref<Character>>> _enemyCharactersBySpawnID;
    std::vector<std::string> _toRead;
};

} // namespace tarnwick
