#include "accounts_services/prompts/rating_prompt.h"

#include "common/device_util.h"
#include "common/game_date_time.h"
#include "engine/device/files.h"
#include "engine/json.h"
#include "hud/menu/sharing_util.h"
#include "hud/widgets/popups.h"

namespace tidewake {

static constexpr const char* StatisticsPrefKey = "RateKit";

RatingPrompt::RatingPrompt() {
    std::string stored = Preferences::GetString(StatisticsPrefKey);
    if (Statistics known; !stored.empty() && FromJson(stored, known)) _statistics = known;
}

void RatingPrompt::Save() {
    Preferences::SetString(StatisticsPrefKey, ToJson(_statistics));
    Preferences::Commit();
}

void RatingPrompt::SetCustomEventCount(int count) {
    if (std::exchange(_statistics.CustomEventCount, count) != count) Save();
}

bool RatingPrompt::IsDue() const {
    return !_statistics.IsAnswered && _statistics.CustomEventCount >= MIN_EVENT_COUNT &&
           !GameDateTime().IsResting(DateTime::FromUnixSeconds(_statistics.NotBefore), SECONDS_UNTIL_LATER);
}

void RatingPrompt::Show(OrvelCanvas& canvas, const Texts& texts) {
    if (!IsDue()) return;
    auto& popup = AlertPopup::Create(canvas, texts.Title, texts.Message, "", {});
    auto answer = [this, &canvas, &popup](bool isFinal) {
        canvas.Close(popup);
        _statistics.IsAnswered = isFinal;
        Save();
    };
    // Set NotBefore before the player answers. Otherwise, a player who quits the game instead would be asked again at
    // the next start.
    _statistics.NotBefore = DateTime::UtcNow().AddSeconds(SECONDS_UNTIL_LATER).UnixSeconds();
    Save();
    popup.Popup().AddButton(texts.Never, [answer] { answer(true); }, OrvelSettings::ButtonNegativeStyle());
    popup.Popup().AddButton(texts.Later, [answer] { answer(false); });
    popup.Popup().AddButton(
        texts.Rate,
        [answer, &canvas] {
            answer(true);
            SharingUtil::OpenLink(canvas, DeviceUtil::WebPage("/store"));
        },
        OrvelSettings::ButtonSpecialStyle());
    canvas.Push(popup);
}

}
