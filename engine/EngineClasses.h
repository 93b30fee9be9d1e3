#pragma once

namespace Velmora {

class ClassList;

/// All components of the engine.
void AddEngineClasses(ClassList& classes);

}  // namespace Velmora
