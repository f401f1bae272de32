/*
 * Requests two news items from the backend after login and shows each as a button that opens a web
 * address. The panel goes from the login event through a short delay to the backend call, whose
 * answer is parsed into items. Each item then initializes one new button, which decides between a
 * fresh mark and an age in days.
 */
#include "ui/community/EarlyAccessNewsPanel.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/base/Calendar.h"
#include "engine/base/Text.h"
#include "engine/ui/Label.h"
#include "online/Backend.h"
#include "ui/AnalyticsManager.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void TitleNewsItem::Describe(TypeOf<TitleNewsItem>& type)
{
    type.Field("Timestamp", &TitleNewsItem::Timestamp);
    type.Field("Title", &TitleNewsItem::Title);
    type.Field("Body", &TitleNewsItem::Body);
}

void EarlyAccessNewsButton::Describe(TypeOf<EarlyAccessNewsButton>& type)
{
    using T = EarlyAccessNewsButton;
    type.Field("TitleLabel", &T::TitleLabel);
    type.Field("AgeLabel", &T::AgeLabel);
    type.Field("FreshLabel", &T::FreshLabel);
    type.Method("OnPointerDown", &T::OnPointerDown);
}

void EarlyAccessNewsButton::Initialize(const TitleNewsItem& newsItem)
{
    TitleLabel->Text = ShortLine(newsItem.Title, 44);
    _newsURL = newsItem.Body;
    const std::optional<int64_t> written = ReadTime(newsItem.Timestamp);
    // The division drops part days: an item 3 days and 23 hours old gets 3, which is below
    // DaysFresh and so still fresh.
    _age = written ? (UtcNow() - *written) / TicksPerDay : 0;
    const bool isFresh = written && _age < EarlyAccessNewsPanel::DaysFresh;
    FreshLabel->Self().SetActive(isFresh);
    // With no readable date, neither label is shown.
    AgeLabel->Self().SetActive(written && !isFresh);
    // Writes the age text, so it must come after _age is set.
    OnEnabled();
}

void EarlyAccessNewsButton::OnEnabled() { AgeLabel->Text = Format(Translated("newsDaysAgo"), _age); }

void EarlyAccessNewsButton::OnPointerDown() { OpenInBrowser(_newsURL); }

void EarlyAccessNewsPanel::Describe(TypeOf<EarlyAccessNewsPanel>& type)
{
    type.Field("ButtonTemplate", &EarlyAccessNewsPanel::ButtonTemplate);
    type.Field("NewsHolder", &EarlyAccessNewsPanel::NewsHolder);
}

void EarlyAccessNewsPanel::OnCreated()
{
    GlobalEventManager::Instance()->AddEventListenerOnce(GlobalEvents::PlayfabLoginSuccess, this,
                                                         &EarlyAccessNewsPanel::onLoginSuccess);
}

void EarlyAccessNewsPanel::onLoginSuccess()
{
    if (Self().IsActive())
        Start(askForNews());
}

Routine EarlyAccessNewsPanel::askForNews()
{
    co_await Seconds(0.2);
    Backend::Call("GetTitleNews", Backend::Fields({{"Count", Node::Of(int64_t(2))}}),
                  Callback<const BackendAnswer&>(this, &EarlyAccessNewsPanel::onNews));
}

void EarlyAccessNewsPanel::onNews(const BackendAnswer& answer)
{
    // A failed request is logged and leaves the buttons already on screen untouched.
    if (answer.HasFailed())
        return AnalyticsManager::Instance()->LogNonCrashingError("PlayFabErrorResponse", answer.ErrorText());
    Reader reader(App::Current().Types, "the backend's news");
    std::vector<TitleNewsItem> news;
    // An answer without this entry leaves the list empty, so the holder is cleared below and stays
    // empty.
    if (const Node* list = answer.Result.Find("News"))
        ValueOps<std::vector<TitleNewsItem>>::Read(reader, *list, news);
    NewsHolder->DestroyChildren();
    for (const TitleNewsItem& item : news)
        App::Current().World.Instantiate(*ButtonTemplate, Placement(*NewsHolder)).Initialize(item);
}

} // namespace tarnwick
