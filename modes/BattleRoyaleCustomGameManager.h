#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Keeps the levels that the host of a private game of last bot standing has chosen.
class BattleRoyaleCustomGameManager : public Singleton<BattleRoyaleCustomGameManager>
{
public:
    void Initialize() { NotYet(); }
    // On the host: levels on their way to the server, counted from 1.
    bool IsUploadingLevel() const
    {
        NotYet();
        return false;
    }
    int GetUploadingLevelNum() const
    {
        NotYet();
        return 0;
    }
    int GetUploadingLevelCount() const
    {
        NotYet();
        return 0;
    }
    // On the server: what the host has chosen.
    bool IsUsingStandardLevels() const
    {
        NotYet();
        return true;
    }
    bool HasWorkshopLevels() const
    {
        NotYet();
        return false;
    }
    std::string GetRandomWorkshopLevelID() const
    {
        NotYet();
        return {};
    }
    bool HasServerReceivedAllWorkshopLevelData() const
    {
        NotYet();
        return true;
    }
};

} // namespace tarnwick
