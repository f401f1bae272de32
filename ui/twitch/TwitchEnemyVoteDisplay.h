#pragma once
#include "ai/EnemyType.h"
#include "core/input/TweenHash.h"

namespace tarnwick
{

class Image;
class Label;
class Rectangle;
class TwitchUsernameDisplay;

/// One kind of robot in the vote on enemies, and below it the viewers who have picked it, the latest at the top.
class TwitchEnemyVoteDisplay : public Component
{
public:
    Ref<Image> EnemyPortrait;
    Ref<Label> EnemyNameLabel, VoteLetterLabel, PickedStatsLabel;
    /// Where the latest name stands, and how far each older one is from the next.
    Ref<Rectangle> UsernameTargetPosition;
    Vector2 UsernameSpacing;
    /// So many have room. The others count all the same.
    int MostNamesShown = 10;
    float MinDistanceToMoveUserrname = 0;
    TweenHash UsernameMoveHash;

    static void Describe(TypeOf<TwitchEnemyVoteDisplay>& type);

    void Populate(const std::string& voteLetter, EnemyType enemyType, int countInLevel);
    const std::string& GetVoteLetter() const { return _voteLetter; }
    void AddUsername(TwitchUsernameDisplay& label);
    void UnassignUsername(TwitchUsernameDisplay& label);

    void OnFrame() override;

private:
    void onNamesChanged();

    std::string _voteLetter;
    int _countInLevel = 0;
    /// The oldest first.
    std::vector<Ref<TwitchUsernameDisplay>> _usernameDisplays;
    bool _areUsernamePositionsDirty = false;
};

} // namespace tarnwick
