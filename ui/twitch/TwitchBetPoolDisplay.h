#pragma once
#include "core/foundation/GlobalEvents.h"
#include "core/input/TweenHash.h"
#include "ui/twitch/TwitchSlidingSidePanel.h"

namespace tarnwick
{

class Label;
class Rectangle;
class TweenMover;
class TwitchBetAlternativeDisplay;
struct TwitchBetAlternative;

/// What the viewers have bet on: a bar for each outcome, the one with the largest stake on top. Each kind of bet has a
/// panel of its own that derives from this one.
class TwitchBetPoolDisplay : public TwitchSlidingSidePanel
{
public:
    /// The heading, while there are bets.
    Ref<Object> BetLabel;
    Ref<TwitchBetAlternativeDisplay> BetAlternativeTemplate;
    Ref<Rectangle> topBetDisplayAnchor;
    Vector2 betDisplaySpacing;
    /// The smallest stakes beyond so many have no bar: viewers may bet on any of some fifty robots.
    int MaxBetDisplays = 0;
    /// Tells of interest; may be none.
    Ref<TweenMover> BetPoolIncreaseLabel;
    TweenHash BetPoolIncraseScaleHash;
    float BetPoolInterestDisplayTime = 0;
    Ref<Label> BetPoolPercentageLabel;
    /// What longer amounts need more room for.
    int DigitsBeforeScootingToLeft = 0;
    float XOffsetPerExtraDigit = 0;

    static void Describe(TypeOf<TwitchBetPoolDisplay>& type);

    void Show();
    float GetHeightOfChildren() const override;
    float GetXOffset() const override;
    int GetNumBetDigitsAboveMax() const;

protected:
    // What a kind of bet says of itself. The last one is empty where stakes bear no interest.
    virtual Event<> getEventToRefreshDisplaysFor() const;
    virtual Event<> getEventToClearDisplaysFor() const;
    virtual std::vector<TwitchBetAlternative> getBetAlternatives() const;
    virtual Event<float> getBetPoolInterestAddedEventName() const { return ""; }

private:
    void refreshBetDisplays();
    TwitchBetAlternativeDisplay& getOrCreateBetDisplay(const std::string& betName);
    void clearDisplays();
    void onGameRestarted();
    void onBetPoolInterestAdded(float interestMultiplier);
    void hideBetPoolInterestAddedLabel();

    std::map<std::string, Ref<TwitchBetAlternativeDisplay>> _betDisplays;
    bool _hasAddedListeners = false;
};

/// Who beats the player next.
class KillerBetPoolDisplay : public TwitchBetPoolDisplay
{
protected:
    Event<> getEventToRefreshDisplaysFor() const override;
    Event<> getEventToClearDisplaysFor() const override;
    std::vector<TwitchBetAlternative> getBetAlternatives() const override;
};

/// In which tier the run ends.
class GameOverBetPoolDisplay : public TwitchBetPoolDisplay
{
protected:
    Event<> getEventToRefreshDisplaysFor() const override;
    Event<> getEventToClearDisplaysFor() const override;
    std::vector<TwitchBetAlternative> getBetAlternatives() const override;
    Event<float> getBetPoolInterestAddedEventName() const override;
};

} // namespace tarnwick
