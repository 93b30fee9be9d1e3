#pragma once

namespace Velmora {

class ClassList;
/// Animators, bodies and particle systems.
void AddMotionClasses(ClassList& classes);

}  // namespace Velmora
