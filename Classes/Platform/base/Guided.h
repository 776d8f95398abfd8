// Whether a guide is running, so that nothing else may open by itself.
#pragma once

bool isGuided();
