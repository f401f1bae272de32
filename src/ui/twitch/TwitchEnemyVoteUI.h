#pragma once
#include "flow/EnemyCount.h"
#include "ui/widgets/GamePanel.h"
#include <map>

namespace tarnwick
{

class Rectangle;
class TwitchEnemyVoteDisplay;
class TwitchUsernameDisplay;
struct ChatMessage;

/// Viewers type a letter to vote for the kind of robot that they want to see. Votes are displayed but have no effect.
class TwitchEnemyVoteUI : public GamePanel
{
public:
    /// One letter per kind. If a level has more kinds than letters, the rest are left out.
    std::vector<std::string> VoteLetters;
    Ref<TwitchEnemyVoteDisplay> VoteDisplayTemplate;
    /// Used if there are more options than fit into one row.
    Ref<TwitchEnemyVoteDisplay> SmallVoteDisplayTemplate;
    Ref<TwitchUsernameDisplay> UsernameTemplate;
    Ref<Object> VoteDisplayContainer, UsernameDisplaysContainer;
    Ref<Rectangle> UsernameSpawnPosition;

    static void Describe(TypeOf<TwitchEnemyVoteUI>& type);

    /// From here on, the vote opens before each round, once the streamer can move below the arena.
    void OpenBeforeRounds();
    void Show();
    void Hide() override;
    void OnContinueButtonClicked();
    bool StepBack(const BackPress&) override { return OnContinueButtonClicked(), true; }
    /// Null if the text is not one of the letters.
    TwitchEnemyVoteDisplay* GetDisplayWithVoteLetter(const std::string& letter) const;

private:
    void onLevelSpawned();
    void addDisplays(const std::vector<EnemyCount>& kinds);
    Routine openWhenStreamerIsReady();
    void onTwitchChatMessage(const ChatMessage& message);

    std::vector<Ref<TwitchEnemyVoteDisplay>> _displays;
    std::map<std::string, Ref<TwitchUsernameDisplay>> _usernameDisplays;
    bool _hasAddedChatListener = false, _opensBeforeRounds = false;
    Running _opening;
};

} // namespace tarnwick
