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

/// Viewers type a letter for the kind of robot that they want to see. Their picks are shown, and change nothing.
class TwitchEnemyVoteUI : public GamePanel
{
public:
    /// One for each kind. A level with more kinds than these leaves the others out.
    std::vector<std::string> VoteLetters;
    Ref<TwitchEnemyVoteDisplay> VoteDisplayTemplate;
    Ref<TwitchUsernameDisplay> UsernameTemplate;
    Ref<Object> VoteDisplayContainer, UsernameDisplaysContainer;
    Ref<Rectangle> UsernameSpawnPosition;

    static void Describe(TypeOf<TwitchEnemyVoteUI>& type);

    /// From now on it opens before each round, once the streamer can move below the arena.
    void OpenBeforeRounds();
    void Show();
    void Hide() override;
    void OnContinueButtonClicked();
    bool StepBack(const BackPress&) override { return OnContinueButtonClicked(), true; }
    /// None for any other text.
    TwitchEnemyVoteDisplay* GetDisplayWithVoteLetter(const std::string& letter) const;

private:
    void onLevelSpawned();
    Routine openWhenStreamerIsReady();
    void onTwitchChatMessage(const ChatMessage& message);

    std::vector<Ref<TwitchEnemyVoteDisplay>> _displays;
    std::map<std::string, Ref<TwitchUsernameDisplay>> _usernameDisplays;
    bool _hasAddedChatListener = false, _opensBeforeRounds = false;
    Running _opening;
};

} // namespace tarnwick
