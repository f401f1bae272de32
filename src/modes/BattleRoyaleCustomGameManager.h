#pragma once
#include "flow/LevelDescription.h"
#include "net/schema/GlobalEventListener.h"
#include <optional>

namespace tarnwick
{

/// The levels that the host of a private Last Bot Standing game has chosen.
struct BattleRoyaleCustomGameSettings
{
    /// True if the game's own levels are included.
    bool IncludeStandardLevels = true;
    /// Workshop ids of players' levels.
    std::vector<uint64_t> WorkshopLevelIDs;
};

/// Manages the levels of a private Last Bot Standing game. The host's client sends the choice to the server, and then
/// the levels one after the other. The server stores the choice and waits for the levels.
class BattleRoyaleCustomGameManager : public TavrinGlobalEventListenerSingleton<BattleRoyaleCustomGameManager>
{
public:
    /// After this many seconds without another level, the server continues with those that have arrived.
    float TimeToWaitForLevels = 45;

    static void Describe(TypeOf<BattleRoyaleCustomGameManager>& type);
    void Initialize();

    // For the host's client.
    void StartPrivateGame(const LevelList& workshopLevelsToPlay, bool useStandardLevels);
    bool IsUploadingLevel() const { return _uploadingLevelNum >= 1 && _uploadingLevelNum < _uploadingLevelCount; }
    /// Starts at 1.
    int GetUploadingLevelNum() const { return _uploadingLevelNum; }
    int GetUploadingLevelCount() const { return _uploadingLevelCount; }

    // On the server.
    /// Also true until the host has chosen.
    bool IsUsingStandardLevels() const
    {
        return !_customSettingsServer || _customSettingsServer->IncludeStandardLevels;
    }
    /// True if at least one level has arrived.
    bool HasWorkshopLevels() const { return !levelsThatCame().empty(); }
    /// There must be at least one.
    std::string GetRandomWorkshopLevelID() const;
    /// Also true if waiting any longer is pointless.
    bool HasServerReceivedAllWorkshopLevelData() const;

    using GlobalEventListener::OnEvent;
    void OnEvent(ClientCustomizeBattleRoyaleEvent& event) override;

private:
    void onNumPlayersChanged();
    Routine sendLevelDataFromClientToServer(std::vector<std::string> levelJSONList, bool useStandardLevels);
    std::vector<uint64_t> levelsThatCame() const;

    std::optional<BattleRoyaleCustomGameSettings> _customSettingsServer;
    /// Updated whenever a level arrives.
    mutable size_t _levelsSeen = 0;
    mutable double _timeOfLastLevel = 0;
    bool _hasAddedEventListeners = false;
    int _uploadingLevelNum = 0, _uploadingLevelCount = 0;
};

} // namespace tarnwick
