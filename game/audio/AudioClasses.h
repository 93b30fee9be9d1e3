/*
 * Declares how the audio classes get into a ClassList.
 */
#pragma once

namespace Velmora {

class ClassList;

void AddAudioClasses(ClassList& classes);

}  // namespace Velmora
