#pragma once

namespace Velmora {

/// Gives the floors below what they ask of dialogs.
void ConnectDialogs();

}  // namespace Velmora
