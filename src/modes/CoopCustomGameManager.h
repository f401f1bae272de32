#pragma once
#include "core/foundation/Singleton.h"
#include "core/settings/DifficultyTier.h"
#include "engine/describe/TypeOf.h"
#include <optional>

namespace tarnwick
{

class ClientCustomizeCoopGameEvent;

/// The settings of a co-op run.
struct CoopCustomGameSettings
{
    DifficultyTier StartingTier = DifficultyTier::None;
    /// If true, players can hurt each other.
    bool FriendlyFire = false;
    int StartSkillPoints = 0;

    CoopCustomGameSettings() = default;
    explicit CoopCustomGameSettings(const ClientCustomizeCoopGameEvent& customizeEvent);
    static void Describe(TypeOf<CoopCustomGameSettings>& type);

    void CopyValuesFrom(const CoopCustomGameSettings& other) { *this = other; }
    void WriteValuesTo(ClientCustomizeCoopGameEvent& customizeEvent) const;
};

/// Stores the settings that the host of a private co-op run has chosen: on the host's machine for the next run, and on
/// the server for the current one.
class CoopCustomGameManager : public Singleton<CoopCustomGameManager>
{
public:
    static constexpr int MostSkillPoints = 20;

    CoopCustomGameSettings DefaultSettings;

    static void Describe(TypeOf<CoopCustomGameManager>& type);
    void Initialize();

    const CoopCustomGameSettings& GetSavedHostSettings() const { return _savedHostGameSettings; }
    void SaveHostSettings(const CoopCustomGameSettings& settings);

    // On the server.
    /// Handles the host's settings. Ignored once the run has started. Values outside the valid range are clamped.
    void ProcessClientCustomizationEvent(const ClientCustomizeCoopGameEvent& customizeEvent);
    bool HasReceivedCustomizationSettings() const { return _serverGameSettings.has_value(); }
    const CoopCustomGameSettings& GetServerSettings() const
    {
        return _serverGameSettings ? *_serverGameSettings : DefaultSettings;
    }

private:
    CoopCustomGameSettings _savedHostGameSettings;
    std::optional<CoopCustomGameSettings> _serverGameSettings;
};

} // namespace tarnwick
