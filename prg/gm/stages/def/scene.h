// A stage's cut-scenes.
#pragma once

struct SCENE {};
