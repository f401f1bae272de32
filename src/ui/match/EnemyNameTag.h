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
template <class T>
class TypeOf;

/// Options for a single name tag.
struct EnemyNameTagConfig
{
    /// Applies even if the robot is on the player's own team.
    bool ForceEnemyColor = false;
    /// If this is negative, distance never hides the tag.
    float HideAtDistance = -1;
    /// Bits that the viewer who sent the robot has spent.
    int BitsSpent = 0;
    bool IsCheerBot = false;
    /// Hides the tag while the robot is off the screen or behind something.
    bool HideIfNotVisible = false;
};

/// The name above a robot that belongs to another player or to a viewer. It returns to its pool when the robot goes or
/// a cutscene begins. Spectators do not see the name tag of the robot whose view they share. In a match, the settings
/// can hide all name tags.
class EnemyNameTag : public Component
{
public:
    Ref<Label> NameText, AllyText, BitsSpentText;
    /// Each badge is for viewers who have spent at least that many bits.
    Ref<Image> Bits1Image, Bits100Image, Bits1000Image, Bits5000Image, Bits10000Image;
    Ref<tarnwick::PlatformIcon> PlatformIcon;
    Ref<TwitchAudienceEmoteSprite> EmoteSprite;
    Colour AllyColor, EnemyColor;

    static void Describe(TypeOf<EnemyNameTag>& type);

    /// `userName` is used only if the robot has no known player. Otherwise the tag shows the player's name.
    void Initialize(Character& character, const std::string& userName,
                    const EnemyNameTagConfig& enemyNameTagConfig = {});
    void ActivateEmoteSprite(const std::shared_ptr<Sprite>& spriteImage);

    void OnFrame() override;

private:
    void setColour(const EnemyNameTagConfig& config);
    void showBits(int bitsSpent);
    void showPlayer(const std::string& userName);
    void refreshHidden();

    Ref<Character> _character;
    Ref<FollowWorldTransform> _followWorldTransform;
    /// Counts calls of Initialize, so that names requested for an earlier use are ignored.
    int _use = 0;
    double _endOfEmote = 0;
};

} // namespace tarnwick
