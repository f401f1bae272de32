#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;

/// Names the viewer who has bought a clone for the player. Its clip "Intro" closes it.
class TwitchCloneCreatedUI : public GamePanel
{
public:
    Ref<Label> UsernameLabel, CloneCreatedLabel;

    static void Describe(TypeOf<TwitchCloneCreatedUI>& type);

    void Show(const std::string& username, int numClones, int maxClones);
};

} // namespace tarnwick
