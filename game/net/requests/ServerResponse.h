#pragma once
#include <optional>
#include <string>

#include "game/net/requests/ServerCall.h"

namespace Velmora {

class DateTime;
struct HttpAnswer;
struct RequestBuilder;

/// None when the server could not be reached, or did not say what is wrong.
std::optional<int> ErrorCodeOf(const HttpAnswer& response);
bool IsJson(const HttpAnswer& response);
/// The server's clock, in UTC.
std::optional<DateTime> DateOf(const HttpAnswer& response);

/// What the response means for the call: its answer, read as a whole, or why there is none.
ServerAnswer<> ReadResponse(const Transaction& transaction, const HttpAnswer& response);

/// One line for each response but those to successful heartbeats. Bodies only while the filter
/// SERVER_RESPONSE is on, and never what must stay between the player and the server.
void LogResponse(const RequestBuilder& request, const HttpAnswer& response, bool isSuccess);

/// The JSON text with the values of secret keys replaced, however deep they are. Empty for what is no JSON.
std::string WithoutSecrets(std::string_view json);

}  // namespace Velmora
