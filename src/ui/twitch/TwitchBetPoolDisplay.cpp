/*
 * Keeps a column of displays in step with the bets that a subclass supplies. The subclass also
 * names the events that refresh and clear the column, and Show subscribes to them once. A refresh
 * reads the full list of bets again, removes displays that are no longer listed, and creates,
 * updates and places the others. The displays are kept in _betDisplays by bet name, and the size
 * and offset getters are computed from that map.
 */
#include "ui/twitch/TwitchBetPoolDisplay.h"
#include "core/foundation/DelegateScheduler.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/TweenMover.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "flow/GameModeManager.h"
#include "twitch/TwitchBettingManager.h"
#include "ui/twitch/TwitchBetAlternativeDisplay.h"

namespace tarnwick
{

void TwitchBetPoolDisplay::Describe(TypeOf<TwitchBetPoolDisplay>& type)
{
    using T = TwitchBetPoolDisplay;
    type.Field("BetLabel", &T::BetLabel);
    type.Field("BetAlternativeTemplate", &T::BetAlternativeTemplate);
    type.Field("topBetDisplayAnchor", &T::topBetDisplayAnchor);
    type.Field("betDisplaySpacing", &T::betDisplaySpacing);
    type.Field("MaxBetDisplays", &T::MaxBetDisplays);
    type.Field("BetPoolIncreaseLabel", &T::BetPoolIncreaseLabel);
    type.Field("BetPoolIncraseScaleHash", &T::BetPoolIncraseScaleHash);
    type.Field("BetPoolInterestDisplayTime", &T::BetPoolInterestDisplayTime);
    type.Field("BetPoolPercentageLabel", &T::BetPoolPercentageLabel);
    type.Field("DigitsBeforeScootingToLeft", &T::DigitsBeforeScootingToLeft);
    type.Field("XOffsetPerExtraDigit", &T::XOffsetPerExtraDigit);
}

void TwitchBetPoolDisplay::Show()
{
    Self().SetActive(true);
    // The subclass is asked for its events only on the first Show. Later calls just refresh, so
    // that no handler is registered twice.
    if (!std::exchange(_hasAddedListeners, true))
    {
        GlobalEventManager& events = *GlobalEventManager::Instance();
        events.AddEventListener(getEventToRefreshDisplaysFor(), this, &TwitchBetPoolDisplay::refreshBetDisplays);
        events.AddEventListener(getEventToClearDisplaysFor(), this, &TwitchBetPoolDisplay::clearDisplays);
        events.AddEventListener(GlobalEvents::GameRestarted, this, &TwitchBetPoolDisplay::onGameRestarted);
        // An event without a name means that this kind of bet earns no interest.
        if (const Event<float> interest = getBetPoolInterestAddedEventName(); !interest.Name.empty())
            events.AddEventListener(interest, this, &TwitchBetPoolDisplay::onBetPoolInterestAdded);
    }
    refreshBetDisplays();
    hideBetPoolInterestAddedLabel();
}

void TwitchBetPoolDisplay::refreshBetDisplays()
{
    std::vector<TwitchBetAlternative> alternatives = getBetAlternatives();
    // Only the first MaxBetDisplays bets are kept, in the order in which they were supplied. A bet
    // that drops below the cut loses its display in the next step, as if it were gone.
    if (alternatives.size() > static_cast<size_t>(MaxBetDisplays))
        alternatives.resize(MaxBetDisplays);
    std::erase_if(_betDisplays,
                  [&](const auto& display)
                  {
                      const bool isShown = std::ranges::find(alternatives, display.first,
                                                             &TwitchBetAlternative::BetName) != alternatives.end();
                      // The object is destroyed while the entry still refers to it; erase_if then
                      // drops the entry.
                      if (!isShown)
                          display.second->Self().Destroy();
                      return !isShown;
                  });
    // Places follow the order of the list, not of the map. With the anchor at (0, 100) and a
    // spacing of (0, -40), the first three displays go to y = 100, 60 and 20.
    Vector2 place = topBetDisplayAnchor->AnchoredPosition();
    for (const TwitchBetAlternative& alternative : alternatives)
    {
        TwitchBetAlternativeDisplay& display = getOrCreateBetDisplay(alternative.BetName);
        display.SetBetAmount(alternative.BetAmount);
        display.MoveTo(place);
        place += betDisplaySpacing;
    }
    BetLabel->SetActive(!alternatives.empty());
    refreshGroupLayout();
}

TwitchBetAlternativeDisplay& TwitchBetPoolDisplay::getOrCreateBetDisplay(const std::string& betName)
{
    // For a new name, the lookup adds an empty entry, which is filled below. A display that exists
    // keeps its last amount and position, so SetBetAmount and MoveTo can animate from them.
    Ref<TwitchBetAlternativeDisplay>& display = _betDisplays[betName];
    if (!display)
    {
        display = &App::Current().World.Instantiate(*BetAlternativeTemplate, Placement(Self()));
        display->Initialize(betName);
    }
    return *display;
}

void TwitchBetPoolDisplay::clearDisplays()
{
    for (const auto& [betName, display] : _betDisplays)
        display->Self().Destroy();
    // The entries must go too, or the next refresh would find the destroyed displays under their
    // names.
    _betDisplays.clear();
    BetLabel->SetActive(false);
    refreshGroupLayout();
}

void TwitchBetPoolDisplay::onGameRestarted()
{
    // In Twitch mode the bets stay on show across a restart.
    if (!GameModeManager::IsTwitchMode())
        clearDisplays();
}

float TwitchBetPoolDisplay::GetHeightOfChildren() const
{
    // The spacing may be negative for a column that runs downwards, hence the absolute value:
    // three displays at -40 give 120.
    return std::abs(betDisplaySpacing.Y) * static_cast<float>(_betDisplays.size());
}

float TwitchBetPoolDisplay::GetXOffset() const
{
    return XOffsetPerExtraDigit * static_cast<float>(GetNumBetDigitsAboveMax());
}

int TwitchBetPoolDisplay::GetNumBetDigitsAboveMax() const
{
    // Starting at the limit keeps the result from going below 0. With a limit of 3, amounts of 50
    // and 12000 give 5 - 3 = 2 extra digits, and GetXOffset returns twice XOffsetPerExtraDigit.
    int digits = DigitsBeforeScootingToLeft;
    for (const auto& [betName, display] : _betDisplays)
        digits = std::max(digits, static_cast<int>(display->BetAmountLabel->Text.size()));
    return digits - DigitsBeforeScootingToLeft;
}

void TwitchBetPoolDisplay::onBetPoolInterestAdded(float interestMultiplier)
{
    // Without displays there is no visible pool for the label to refer to.
    if (_betDisplays.empty())
        return;
    // The multiplier includes the pool itself, so 1.25 is shown as "+25%". Rounding to the nearest
    // whole number absorbs small floating-point errors.
    BetPoolPercentageLabel->Text = "+" + std::to_string(std::lrint((interestMultiplier - 1) * 100)) + "%";
    BetPoolIncreaseLabel->Self().SetActive(true);
    BetPoolIncreaseLabel->Self().SetLocalScale(Vector3::One() * 3);
    BetPoolIncreaseLabel->ScaleTo(Vector3::One(), BetPoolIncraseScaleHash);
    DelegateScheduler::Instance()->Schedule(this, &TwitchBetPoolDisplay::hideBetPoolInterestAddedLabel,
                                            BetPoolInterestDisplayTime);
}

void TwitchBetPoolDisplay::hideBetPoolInterestAddedLabel()
{
    // Show calls this for all kinds of bets, including those that have no such label.
    if (BetPoolIncreaseLabel)
        BetPoolIncreaseLabel->Self().SetActive(false);
}

// --- The kinds of bets ---

Event<> TwitchBetPoolDisplay::getEventToRefreshDisplaysFor() const
{
    // Show and refreshBetDisplays call this getter and the next two without a check, so a subclass
    // has to override all three.
    throw std::logic_error("override this in subclasses!");
}
Event<> TwitchBetPoolDisplay::getEventToClearDisplaysFor() const
{
    throw std::logic_error("override this in subclasses!");
}
std::vector<TwitchBetAlternative> TwitchBetPoolDisplay::getBetAlternatives() const
{
    throw std::logic_error("override this in subclasses!");
}

Event<> KillerBetPoolDisplay::getEventToRefreshDisplaysFor() const
{
    return GlobalEvents::TwitchKillerBetAmountChanged;
}
// Settling the bet empties the column through clearDisplays, without reading the bets again.
Event<> KillerBetPoolDisplay::getEventToClearDisplaysFor() const { return GlobalEvents::TwitchKillerBetSettled; }
std::vector<TwitchBetAlternative> KillerBetPoolDisplay::getBetAlternatives() const
{
    return TwitchBettingManager::Instance()->GetKillerBetAmounts();
}

Event<> GameOverBetPoolDisplay::getEventToRefreshDisplaysFor() const
{
    return GlobalEvents::TwitchGameOverBetAmountChanged;
}
Event<> GameOverBetPoolDisplay::getEventToClearDisplaysFor() const { return GlobalEvents::TwitchGameOverBetSettled; }
std::vector<TwitchBetAlternative> GameOverBetPoolDisplay::getBetAlternatives() const
{
    return TwitchBettingManager::Instance()->GetGameOverBetAmounts();
}
// The name of this event is not empty, which makes Show subscribe to interest for game-over bets.
Event<float> GameOverBetPoolDisplay::getBetPoolInterestAddedEventName() const
{
    return GlobalEvents::TwitchGameOverBetPoolInerestAdded;
}

} // namespace tarnwick
