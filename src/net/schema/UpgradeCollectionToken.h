#pragma once
#include "engine/session/Token.h"
#include "net/schema/UpgradeType.h"
#include <map>
#include <span>

namespace tarnwick
{

struct UpgradeTypeAndLevel;

/// A player's upgrades and their levels.
class UpgradeCollectionToken : public Token
{
public:
    std::map<UpgradeType, int32_t> UpgradeCollection;

    /// If there are several of the same type, the last one counts.
    static std::shared_ptr<UpgradeCollectionToken> CreateFrom(std::span<const UpgradeTypeAndLevel> startUpgrades);
    void Write(BitWriter& to) const override;
    void Read(BitReader& from) override;
};

} // namespace tarnwick
