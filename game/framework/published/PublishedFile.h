#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/value/json/Json.h"

namespace Velmora {

/// What of a published file is sound: menus, popups, ads, the manifest and all else that people write and
/// that changes without a new build. `name` is the file's without its ending; those that nobody knows are
/// left as they are. `tell` hears of each mistake, "VideoAdConfig, line 7:
/// Experiences.RewardedVideo[videos]...". None when there is nothing to keep.
Json SoundPartOf(std::string_view name, std::string_view text,
                 const std::function<void(const std::string& mistake)>& tell);

/// The same for the running game, which logs each mistake once.
Json ReadPublished(std::string_view name, std::string_view text);

}  // namespace Velmora
