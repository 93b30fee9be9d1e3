/*
 * Declares the function that puts the events' classes into a caller's list.
 */
#pragma once

namespace Velmora {

class ClassList;

void AddEventsClasses(ClassList& classes);

}  // namespace Velmora
