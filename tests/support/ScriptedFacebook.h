/*
 * Replaces the Facebook SDK in a World with one that keeps its requests for a test to look at.
 * Log-in and Graph call back before they return, so a caller must be ready for its answer at once.
 */
#pragma once
#include "engine/device/FacebookSdk.h"
#include "engine/world/World.h"

namespace Velmora {

/// Has a log-in of user 7 from an earlier run, and answers at once by the path without its query.
struct ScriptedFacebook : FacebookSdk {
  static ScriptedFacebook& Provide() {
    return static_cast<ScriptedFacebook&>(
        World::Get().Provide<FacebookSdk>(std::make_unique<ScriptedFacebook>()));
  }

  std::optional<Token> token = Token{"secret", "7"};
  std::map<std::string, std::string> answers = {{"/me", R"({"id": "7", "name": "Ida"})"},
                                                {"/me/permissions", R"({"data": []})"},
                                                {"/me/friends", R"({"data": []})"}};
  std::vector<GraphRequest> asked;
  std::vector<AppRequest> sent;

  std::optional<Token> CurrentToken() const override { return token; }
  void LogIn(const std::vector<std::string>&, Done done) override {
    token = Token{"secret", "7"};
    done({});
  }
  void LogOut() override { token.reset(); }
  void Graph(const GraphRequest& request, Done done) override {
    asked.push_back(request);
    // "/me?fields=name" is looked up as "/me". A path without an entry gets an empty text, and its
    // callback still runs.
    done({.raw = answers[request.path.substr(0, request.path.find('?'))]});
  }
  // The callback is dropped, so a caller never hears how its request ended.
  void SendAppRequest(const AppRequest& request, Done) override { sent.push_back(request); }
};

}  // namespace Velmora
