#pragma once
#include "engine/base/Colour.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class Character;
class FollowWorldTransform;
class Image;
class Label;
class PlatformIcon;
class Sprite;
class TwitchAudienceEmoteSprite;
struct SpectateTransitionInfo;
template <class T>
class TypeOf;

/// What is special about one name tag.
struct EnemyNameTagConfig
{
    /// Also for robots of the player's own team.
    bool ForceEnemyColor = false;
    /// Below zero for never.
    float HideAtDistance = -1;
    /// By the viewer who sent the robot.
    int BitsSpent = 0;
    bool IsCheerBot = false;
    /// Off the screen, or behind something.
    bool HideIfNotVisible = false;
};

/// The name over a robot of another player or of a viewer. It goes back to its pool with the robot, and when a cutscene
/// begins. A spectator does not see that of the robot he looks out of.
class EnemyNameTag : public Component
{
public:
    Ref<Label> NameText, AllyText, BitsSpentText;
    /// For those who have spent so many, or more.
    Ref<Image> Bits1Image, Bits100Image, Bits1000Image, Bits5000Image, Bits10000Image;
    Ref<tarnwick::PlatformIcon> PlatformIcon;
    Ref<TwitchAudienceEmoteSprite> EmoteSprite;
    Colour AllyColor, EnemyColor;

    static void Describe(TypeOf<EnemyNameTag>& type);

    /// The name is for robots without a known player; others show his.
    void Initialize(Character& character, const std::string& userName,
                    const EnemyNameTagConfig& enemyNameTagConfig = {});
    void ActivateEmoteSprite(const std::shared_ptr<Sprite>& spriteImage);

    void OnFrame() override;
    void OnDestroyed() override;

private:
    void setColour(const EnemyNameTagConfig& config);
    void showBits(int bitsSpent);
    void showPlayer(const std::string& userName);
    void listen();
    void stopListening();
    void refreshHidden();
    void onSpectatedChanged(const SpectateTransitionInfo&) { refreshHidden(); }
    void onSpectatingPaused();

    Ref<Character> _character;
    Ref<FollowWorldTransform> _followWorldTransform;
    bool _hasAddedEventListeners = false;
    /// How often it has been set up: names that were asked for before are ignored.
    int _use = 0;
    double _endOfEmote = 0;
};

} // namespace tarnwick
