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

/// Shows the viewers' bets: a bar for each outcome, with the highest amount at the top. Each kind of bet has its own
/// panel, which derives from this class.
class TwitchBetPoolDisplay : public TwitchSlidingSidePanel
{
public:
    /// The heading, shown while there are bets.
    Ref<Object> BetLabel;
    Ref<TwitchBetAlternativeDisplay> BetAlternativeTemplate;
    Ref<Rectangle> topBetDisplayAnchor;
    Vector2 betDisplaySpacing;
    /// Maximum number of bars. The lowest amounts are left out, because viewers may bet on any of about fifty robots.
    int MaxBetDisplays = 0;
    /// Shows the interest that has been added. Optional.
    Ref<TweenMover> BetPoolIncreaseLabel;
    TweenHash BetPoolIncraseScaleHash;
    float BetPoolInterestDisplayTime = 0;
    Ref<Label> BetPoolPercentageLabel;
    /// Amounts with more digits move the panel to the left to make room.
    int DigitsBeforeScootingToLeft = 0;
    float XOffsetPerExtraDigit = 0;

    static void Describe(TypeOf<TwitchBetPoolDisplay>& type);

    void Show();
    float GetHeightOfChildren() const override;
    float GetXOffset() const override;
    int GetNumBetDigitsAboveMax() const;

protected:
    // Implemented by each kind of bet. The last one is empty if the bets earn no interest.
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

/// Bets on which robot beats the player next.
class KillerBetPoolDisplay : public TwitchBetPoolDisplay
{
protected:
    Event<> getEventToRefreshDisplaysFor() const override;
    Event<> getEventToClearDisplaysFor() const override;
    std::vector<TwitchBetAlternative> getBetAlternatives() const override;
};

/// Bets on the tier in which the run ends.
class GameOverBetPoolDisplay : public TwitchBetPoolDisplay
{
protected:
    Event<> getEventToRefreshDisplaysFor() const override;
    Event<> getEventToClearDisplaysFor() const override;
    std::vector<TwitchBetAlternative> getBetAlternatives() const override;
    Event<float> getBetPoolInterestAddedEventName() const override;
};

} // namespace tarnwick
