// The gallery's pictures, drawn from shapes, and the sheet and particle file that go with them.
#pragma once

#include <string>

// Writes "ball.png", "flag.png", "panel.png", "star.png", "face_0.png" to "face_3.png", "sheet.png",
// "sheet.plist" and "sparks.plist".
void drawGalleryPictures(const std::string& folder);
