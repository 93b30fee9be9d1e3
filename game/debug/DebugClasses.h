/*
 * Declares the one call that adds the debug classes to a class list.
 */
#pragma once

namespace Velmora {

class ClassList;

void AddDebugClasses(ClassList& classes);

}  // namespace Velmora
