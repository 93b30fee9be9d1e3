/*
 * Reports that a card was viewed by fetching a configured address, with its placeholders filled
 * in. Each activation may start the report, but not while one is running or after one has
 * succeeded. A failure is only logged, so the next activation tries again.
 */
#include "game/menus/decorators/ViewAttributionDecoratorController.h"

#include "engine/value/Encoding.h"
#include "engine/value/Text.h"
#include "engine/web/HttpClient.h"
#include "game/framework/KQLog.h"
#include "game/net/requests/DeviceProfile.h"
#include "game/player/BlackjackPlayerProgressManager.h"

namespace Velmora {
namespace {

constexpr struct {
  std::string_view name;
  std::string (*value)();
} PLACEHOLDERS[] = {
    {"<INSERTPLACEHOLDER>", AuthenticationUtils::AdvertisingID},
    {"<ADID>", AuthenticationUtils::AdvertisingID},
    {"<DEVICEID>", AuthenticationUtils::GetDeviceId},
    {"<VENDORID>", AuthenticationUtils::GetDeviceId},
    {"<SUPPORTCODE>", [] { return PlayerProgressManager::GetInstance()->accountSupportCode; }},
};

}  // namespace

std::string FillUrlPlaceholders(std::string url) {
  for (const auto& [name, value] : PLACEHOLDERS) {
    // A value is asked for only when its placeholder occurs. It is escaped so that a character
    // such as "&" stays part of the value and doesn't begin a new parameter.
    if (Contains(url, name)) url = Replace(url, name, EscapeUrl(value()));
  }
  return url;
}

void ViewAttributionDecoratorController::DecoratorActivated() {
  if (isComplete || telling.IsRunning()) return;
  const std::string url = FillUrlPlaceholders(DecoratorAs<ViewAttributionDecorator>().path);
  if (!url.empty()) telling = StartLoading(coTell(url));
}

FrameTask ViewAttributionDecoratorController::coTell(std::string url) {
  const HttpAnswer answer = co_await The<HttpClient>().Fetch({.url = url});
  // Set only by an answer that counts as success; this is what stops further reports.
  isComplete = bool(answer);
  if (isComplete) co_return;
  KQLog::LogWithFilter(KQLog::LogFilter::CONFIGURATION,
                       "AdjustAttribution Error completing because: " + answer.error);
}

}  // namespace Velmora
