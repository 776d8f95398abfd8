// Whether a guide is running.
#pragma once

bool isGuided();
