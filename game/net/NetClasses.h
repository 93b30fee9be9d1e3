/*
 * Declares the one call that registers the network classes.
 */
#pragma once

namespace Velmora {

class ClassList;

void AddNetClasses(ClassList& classes);

}  // namespace Velmora
