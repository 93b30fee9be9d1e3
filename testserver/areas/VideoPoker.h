#pragma once
#include <deque>
#include <string>

namespace Velmora::ServerSide {

/// The first cards that the next hands of video poker draw, the main hand's first: "KS KH". The deal itself
/// is rigged by `TestServer::DealNext`.
struct RiggedDraws {
  std::deque<std::string> hands;
};

}  // namespace Velmora::ServerSide
