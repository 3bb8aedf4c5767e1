// The shared library is made of the floors' archives; this file only gives it a source of its own.
