#pragma once

namespace Velmora {

/// Makes what is built into the application known to the running World: the component classes of engine and
/// game, the built-in templates as `The<TemplateLibrary>()`, the fonts, the small pictures that texts show,
/// and what is fetched at the first log-in.
void OpenShippedContent();

}  // namespace Velmora
