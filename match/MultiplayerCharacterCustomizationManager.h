#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

class CharacterModel;

/// Knows the looks among which players choose.
class MultiplayerCharacterCustomizationManager : public Singleton<MultiplayerCharacterCustomizationManager>
{
public:
    /// None for the robot's own.
    CharacterModel* GetCharacterModel(const std::string& /*playFabID*/) const
    {
        NotYet();
        return nullptr;
    }
};

} // namespace tarnwick
