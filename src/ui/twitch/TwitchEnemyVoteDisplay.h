#pragma once
#include "ai/EnemyType.h"
#include "core/input/TweenHash.h"

namespace tarnwick
{

class Image;
class Label;
class Rectangle;
class TwitchUsernameDisplay;

/// One kind of robot in the enemy vote, and below it the names of the viewers who have picked it, latest first.
class TwitchEnemyVoteDisplay : public Component
{
public:
    Ref<Image> EnemyPortrait;
    Ref<Label> EnemyNameLabel, VoteLetterLabel, PickedStatsLabel;
    /// The position of the latest name, and the offset from each name to the next older one.
    Ref<Rectangle> UsernameTargetPosition;
    Vector2 UsernameSpacing;
    /// How many names there is room for. The other votes count, too.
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
    /// Oldest first.
    std::vector<Ref<TwitchUsernameDisplay>> _usernameDisplays;
    bool _areUsernamePositionsDirty = false;
};

} // namespace tarnwick
