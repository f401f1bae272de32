#pragma once
#include "core/foundation/Singleton.h"
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

class Character;
class MultiplayerPlayerInfoState;
class PlayerInfoState;

/// Shows a name tag above the robot of every other player in a match.
class CharacterNameTagManager : public Singleton<CharacterNameTagManager>
{
public:
    float HideNameTagsAtDistance = -1;

    static void Describe(TypeOf<CharacterNameTagManager>& type);
    void OnStarted() override;

private:
    void onCharacterGotPlayFabID(Character* character);
    void onPlayerNameChanged(PlayerInfoState* player);
    void onPlayerAdded(MultiplayerPlayerInfoState* player);
    void onCutsceneExited();
    void updateNameTag(Character& character);
    Routine createNameTag(Ref<Character> character, std::string name);
};

} // namespace tarnwick
