#pragma once
#include <string>

#include "engine/tasks/Event.h"
#include "engine/value/json/Json.h"

namespace Velmora {

/// Where players read the answers to frequent questions and write to the makers. In this form it is closed.
class SupportDesk {
 public:
  struct User {
    std::string userId, userName, userEmail;
  };

  virtual ~SupportDesk() = default;

  /// What happens at the desk, by name and with its detail: "didReceiveUnreadMessagesCount", "2".
  Event<std::string, std::string> message;

  /// May throw.
  virtual void Install(const std::string& platformId, const std::string& domain, const Json& configuration) {}
  virtual void RequestUnreadMessageCount() {}
  /// What was written anonymously before is forgotten.
  virtual void Login(const User& user) {}
  virtual void Logout() {}
  virtual void ClearBreadcrumbs() {}
  /// Answers false when it is closed.
  virtual bool ShowFAQs(const Json& configuration) { return false; }
};

}  // namespace Velmora
