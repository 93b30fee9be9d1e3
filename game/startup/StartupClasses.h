/*
 * Declares how start-up enters its classes in a list that the caller owns.
 */
#pragma once

namespace Velmora {

class ClassList;

void AddStartupClasses(ClassList& classes);

}  // namespace Velmora
