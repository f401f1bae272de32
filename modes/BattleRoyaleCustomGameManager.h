#pragma once
#include "flow/LevelDescription.h"
#include "net/schema/GlobalEventListener.h"
#include <optional>

namespace tarnwick
{

/// What the host of a private game of last bot standing has chosen to play.
struct BattleRoyaleCustomGameSettings
{
    /// The game's own levels are among them.
    bool IncludeStandardLevels = true;
    /// Upload ids of levels of players.
    std::vector<uint64_t> WorkshopLevelIDs;
};

/// The levels of a private game of last bot standing. The host's client tells its server which they are, and then sends
/// them one after the other; the server keeps the choice, and waits for those that are on their way.
class BattleRoyaleCustomGameManager : public TavrinGlobalEventListenerSingleton<BattleRoyaleCustomGameManager>
{
public:
    /// Seconds without another level after which the server does with what has come.
    float TimeToWaitForLevels = 45;

    static void Describe(TypeOf<BattleRoyaleCustomGameManager>& type);
    void Initialize();

    // On the client of the host.
    void StartPrivateGame(const LevelList& workshopLevelsToPlay, bool useStandardLevels);
    bool IsUploadingLevel() const { return _uploadingLevelNum >= 1 && _uploadingLevelNum < _uploadingLevelCount; }
    /// Counts from 1.
    int GetUploadingLevelNum() const { return _uploadingLevelNum; }
    int GetUploadingLevelCount() const { return _uploadingLevelCount; }

    // On the server.
    /// True as long as nobody has chosen.
    bool IsUsingStandardLevels() const
    {
        return !_customSettingsServer || _customSettingsServer->IncludeStandardLevels;
    }
    /// One at least has come.
    bool HasWorkshopLevels() const { return !levelsThatCame().empty(); }
    /// One of them; there must be one.
    std::string GetRandomWorkshopLevelID() const;
    /// Also when there is no use in waiting any longer.
    bool HasServerReceivedAllWorkshopLevelData() const;

    using GlobalEventListener::OnEvent;
    void OnEvent(ClientCustomizeBattleRoyaleEvent& event) override;

private:
    void onNumPlayersChanged();
    Routine sendLevelDataFromClientToServer(std::vector<std::string> levelJSONList, bool useStandardLevels);
    std::vector<uint64_t> levelsThatCame() const;

    std::optional<BattleRoyaleCustomGameSettings> _customSettingsServer;
    /// Changes with each level that comes.
    mutable size_t _levelsSeen = 0;
    mutable double _timeOfLastLevel = 0;
    bool _hasAddedEventListeners = false;
    int _uploadingLevelNum = 0, _uploadingLevelCount = 0;
};

} // namespace tarnwick
