/*
 * Declares the function that registers dialog classes with a ClassList.
 */
#pragma once

namespace Velmora {

class ClassList;

void AddDialogsClasses(ClassList& classes);

}  // namespace Velmora
